#pragma once

#include "engine/base/Values.h"
#include "engine/render/CardObject.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace eng {

/// A picture in memory and, once drawn, on the graphics card. Rows run from the top down.
class Texture {
public:
    enum class Format { Colours /* 4 bytes a pixel: R, G, B, A */, Distances /* 1 byte a pixel */ };

    Texture(Int2 size, Format format, std::vector<uint8_t> pixels);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Int2 size() const { return m_size; }
    Format format() const { return m_format; }
    const std::vector<uint8_t>& pixels() const { return m_pixels; }
    /// Replaces a part, as growing glyph atlases do; uploaded before the next draw.
    void write(Int2 at, Int2 size, const uint8_t* pixels);

private:
    friend class Device;
    Int2 m_size;
    Format m_format;
    std::vector<uint8_t> m_pixels;
    mutable CardObject m_card{CardObject::Kind::Texture};
    mutable Int2 m_changedRows{0}; // first and end of those that aren't on the card yet
};

/// A part of a texture, as an asset of its own.
struct Sprite {
    std::shared_ptr<const Texture> texture;
    Rect uv{0, 0, 1, 1}; // y grows downwards, as the rows do
    Vec2 size{0}; // in pixels of its own
    Vec4 borders{0}; // left, bottom, right, top: what nine-slice drawing doesn't stretch
};

} // namespace eng
