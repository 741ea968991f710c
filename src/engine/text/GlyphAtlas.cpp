/*
 * Packs glyph pictures into rows, called shelves, of a large texture. add asks findRoom for a
 * place on the current texture, begins a new texture when there is none, writes the picture and
 * answers its place in shares of the texture's size.
 */
#include "engine/text/GlyphAtlas.h"

#include "engine/render/Texture.h"

namespace eng {

namespace {

constexpr Int2 TextureSize(2048, 1024);
constexpr int Gap = 1; // keeps neighbours out of each other's smoothed edges

} // namespace

std::shared_ptr<GlyphAtlas> GlyphAtlas::shared()
{
    static std::weak_ptr<GlyphAtlas> current;
    std::shared_ptr<GlyphAtlas> atlas = current.lock();
    // The strong pointer is set first; a weak one alone would expire at once.
    if (!atlas)
        current = atlas = std::make_shared<GlyphAtlas>();
    return atlas;
}

GlyphAtlas::Place GlyphAtlas::add(Int2 size, const std::vector<uint8_t>& field)
{
    Int2 at = m_texture ? findRoom(size) : Int2(-1);
    // Either nothing has been placed yet or the texture is full. Earlier places keep the old
    // texture alive through their own pointers.
    if (at.x < 0) {
        const size_t pixels = static_cast<size_t>(TextureSize.x) * static_cast<size_t>(TextureSize.y);
        m_texture = std::make_shared<Texture>(
            TextureSize, Texture::Format::Distances, std::vector<uint8_t>(pixels));
        m_shelves.clear();
        at = findRoom(size);
    }
    m_texture->write(at, size, field.data());
    const Vec2 low = Vec2(at) / Vec2(TextureSize), extent = Vec2(size) / Vec2(TextureSize);
    return {m_texture, {low.x, low.y, extent.x, extent.y}};
}

/// The lowest shelf that is high enough, or a new one; x is negative when the texture is full.
Int2 GlyphAtlas::findRoom(Int2 size)
{
    Shelf* best = nullptr;
    for (Shelf& shelf : m_shelves) {
        const bool fits = size.y <= shelf.height && shelf.filled + size.x <= TextureSize.x;
        if (fits && (!best || shelf.height < best->height))
            best = &shelf;
    }
    const int next = m_shelves.empty() ? 0 : m_shelves.back().y + m_shelves.back().height + Gap;
    // A shelf over a quarter too high is taken only when no new one fits below: for 40 rows, 50
    // are accepted and 51 are not.
    const bool isWasteful = !best || best->height > size.y * 5 / 4;
    if (isWasteful && next + size.y <= TextureSize.y)
        best = &m_shelves.emplace_back(Shelf{next, size.y, 0});
    if (!best)
        return {-1, -1};
    const Int2 at(best->filled, best->y);
    best->filled += size.x + Gap;
    return at;
}

} // namespace eng
