#pragma once

#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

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
    /// All that was kept, so many times smaller.
    void SaveSheet(const std::filesystem::path& file, int columns) const;

private:
    const int m_Smaller;
    eng::Device m_Device;
    eng::Renderer m_Renderer{m_Device};
    std::vector<eng::Picture> m_Small;
};

} // namespace Corvane
