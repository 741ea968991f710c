#pragma once

#include "engine/base/Values.h"

#include <filesystem>
#include <vector>

namespace eng {
struct PaintList;
}

/// Draws paint lists in software, one pixel for a canvas unit, as the graphics card should.
class Picture {
public:
    Picture(eng::Int2 size, eng::Colour ground);

    void draw(const eng::PaintList& list);
    void fill(eng::Rect area, eng::Colour colour);
    eng::Colour at(int x, int y) const; // y upwards
    eng::Int2 size() const { return m_size; }

    /// For a look at it: writes a PNG into the folder that the variable PICTURES names, if it is set.
    void show(const char* name) const;

private:
    eng::Int2 m_size;
    std::vector<eng::Colour> m_pixels;
};
