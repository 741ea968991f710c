#pragma once

#include "battle/TestRange.h"
#include "designer/Album.h"
#include "engine/render/Camera.h"

namespace Corvane {

/// Films on the test range, frame beside frame.
struct RangeFilm {
    static constexpr eng::Int2 Window{540, 960};
    static constexpr int Columns = 16;

    explicit RangeFilm(int smaller)
        : Album(Window, smaller)
    {
        eng::Camera::setWindowSize(Window);
    }

    /// One row of the sheet.
    void Row(double step)
    {
        Album.Film(Columns * step, step, [this](double seconds) { Range.Advance(seconds); });
    }
    /// From now on, with this place in the middle.
    void LookAt(eng::Vec3 place, eng::Int2 size)
    {
        const eng::Vec3 pixel = eng::Camera::running().front()->worldToScreen(place);
        const eng::Int2 corner(
            static_cast<int>(pixel.x) - size.x / 2, Window.y - static_cast<int>(pixel.y) - size.y / 2);
        Album.CutOut(glm::clamp(corner, eng::Int2(0), Window - size), size);
    }

    TestRange Range;
    Corvane::Album Album;
};

} // namespace Corvane
