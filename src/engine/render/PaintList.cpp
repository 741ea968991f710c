#include "engine/render/PaintList.h"

#include <algorithm>

namespace eng {

uint32_t packColour(Colour colour)
{
    const auto byte
        = [](float share) { return static_cast<uint32_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
    return byte(colour.r) | byte(colour.g) << 8 | byte(colour.b) << 16 | byte(colour.a) << 24;
}

void PaintList::clear()
{
    vertices.clear();
    indices.clear();
    styles.clear();
    commands.clear();
    ++version;
}

void PaintList::add(std::span<const PaintVertex> corners, std::span<const uint32_t> triangles,
    const std::shared_ptr<const Texture>& texture, const std::shared_ptr<const Material>& material,
    const std::optional<Rect>& clip)
{
    const bool joins = !commands.empty() && commands.back().texture == texture
        && commands.back().material == material && commands.back().clip == clip;
    if (!joins)
        commands.push_back({texture, material, clip, static_cast<uint32_t>(indices.size()), 0});
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    for (const uint32_t corner : triangles)
        indices.push_back(first + corner);
    commands.back().indexCount += static_cast<uint32_t>(triangles.size());
}

uint32_t PaintList::style(const BlockStyle& style)
{
    const auto found = std::find(styles.begin(), styles.end(), style);
    if (found != styles.end())
        return static_cast<uint32_t>(found - styles.begin());
    styles.push_back(style);
    return static_cast<uint32_t>(styles.size() - 1);
}

} // namespace eng
