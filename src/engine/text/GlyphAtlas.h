#pragma once

#include "engine/base/Values.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace eng {

class Texture;

/// The glyph pictures of all living fonts, packed into few textures so that a screen's texts are drawn
/// together. When one is full the next is begun; what was placed stays where it is.
class GlyphAtlas {
public:
    struct Place {
        std::shared_ptr<const Texture> texture;
        Rect uv;
    };

    static std::shared_ptr<GlyphAtlas> shared();

    Place add(Int2 size, const std::vector<uint8_t>& field);

private:
    struct Shelf {
        int y, height, filled;
    };

    Int2 findRoom(Int2 size);

    std::shared_ptr<Texture> m_texture; // the one that has room
    std::vector<Shelf> m_shelves;
};

} // namespace eng
