#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/Bytes.h"

#include <memory>
#include <string>
#include <vector>

struct hb_font_t;

namespace eng {

class GlyphAtlas;
class Texture;

/// The picture of one character shape: a distance field with room around it for outlines.
struct Glyph {
    std::shared_ptr<const Texture> texture; // none for blanks
    Rect box; // in em from the pen on the baseline, y upwards, the room for outlines included
    Rect uv; // y downwards, as the texture's rows
};

/// A font file and the fonts that step in for characters it lacks; data/fonts/Title.json and the like name
/// both. Its glyphs are drawn when they are first shown. Made on any thread, used on the main one.
class Font {
public:
    /// How far the distance fields reach to each side of a glyph's edge, in em: the widest outline.
    static constexpr float Reach = 0.14f;

    explicit Font(Bytes file, AssetRef<Font> fallback = {});
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    float capHeight() const { return m_capHeight; } // in em
    float ascender() const { return m_ascender; } // in em above the baseline
    float descender() const { return m_descender; } // in em, below 0
    AssetRef<Font>& fallback() { return m_fallback; }
    bool has(char32_t character) const;
    /// Itself or the first fallback that has the character; itself if none has.
    Font& fontFor(char32_t character);

    const Glyph& glyph(uint32_t index);
    hb_font_t* shaping() const { return m_shaping.get(); } // measures in 1/65536 em

    /// What PaintVertex::detail.x must be for ink that begins so many em outside the glyph's edge.
    static float threshold(float widening) { return 0.5f - widening / (2 * Reach); }

private:
    struct Release {
        void operator()(hb_font_t* font) const;
    };

    Bytes m_file; // HarfBuzz reads from it as long as the font lives
    AssetRef<Font> m_fallback;
    std::unique_ptr<hb_font_t, Release> m_shaping;
    std::vector<std::unique_ptr<Glyph>> m_glyphs; // by index; none before the first use
    std::shared_ptr<GlyphAtlas> m_atlas;
    float m_capHeight = 0, m_ascender = 0, m_descender = 0;
};

} // namespace eng
