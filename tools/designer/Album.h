#pragma once

#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

#include <optional>

namespace Corvane {

/// Draws the moments that are worth it: every frame of a battle would take minutes. Ends before its game.
class Album {
public:
    explicit Album(eng::Int2 pixels, int smaller = 4);

    void Keep(const std::filesystem::path& file); // the game as it stands now
    void KeepSmall(); // the same, but only for the sheet
    void Forget(size_t but = 0)
    {
        m_Small.erase(m_Small.begin(), m_Small.end() - static_cast<ptrdiff_t>(std::min(but, m_Small.size())));
    }
    /// What `advance` moves on by so many seconds, until it has been so long: for the sheet, each frame with
    /// its milliseconds.
    void Film(double seconds, double step, const std::function<void(double seconds)>& advance);
    /// From now on only this part of the picture comes on the sheet: pixels from its upper left corner.
    void CutOut(eng::Int2 corner, eng::Int2 size);
    /// All that was kept, so many times smaller.
    void SaveSheet(const std::filesystem::path& file, int columns) const;

private:
    const int m_Smaller;
    eng::Int2 m_Corner{0}, m_Size; // of the part for the sheet
    eng::Device m_Device;
    eng::Renderer m_Renderer{m_Device};
    std::vector<eng::Picture> m_Small; // all of one size
};

} // namespace Corvane
