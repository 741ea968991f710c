#pragma once

#include "engine/base/Values.h"
#include "engine/render/CardObject.h"
#include "engine/types/Described.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace eng {

class Camera;
class Material;
class Texture;

/// What a vertex of the flat pictures (interface, text, sprites) belongs to; one shader draws them all.
enum class PaintKind : uint32_t {
    Sprite, // texture times colour; without a texture plain colour;
            // detail.x = how much of the texture's own colour is left out, 1 for a flat shape
    Glyph, // a distance field: detail.x = where the ink begins (0.5: the glyph's own edge),
           // detail.y = how much the field changes over one canvas unit, for edges one pixel soft
    Block, // a cut block of the interface style: uv = distance from its centre in canvas units,
           // detail = half width, half height, radius, index into `styles`
    Glow, // light that is added to what lies below: uv = -1 to 1 from its centre, where it is brightest
};

struct PaintVertex {
    Vec3 position{0}; // in the canvas' plane, canvas units
    Vec2 uv{0};
    uint32_t colour = 0xFFFFFFFF; // bytes R, G, B, A in memory, not multiplied with alpha
    PaintKind kind = PaintKind::Sprite;
    Vec4 detail{0}; // z, w: with a material of its own, where in its graphic it lies, 0 to 1; not of blocks
};

uint32_t packColour(Colour colour);

/// How a block's face is divided into its tones.
ENUMERATION(BlockSplit, None,
    Lean, // a line through the middle that leans 10 degrees, the left a little lighter
    Diagonal, // upper left base, lower right dark
    Bands, // 22 % light, 40 % base, 38 % dark from the top
    Rays) // 14 beams of the base from the middle over the dark

/// The look of buttons, panels, slots and bars: an ink outline, a light upper edge, a two-tone face and a
/// dark lower lip. All measures in canvas units.
struct BlockStyle {
    Colour light, base, dark, ink;
    float outline = 5;
    float edge = 7; // the light line along the upper edge
    float ring = 0; // a light line all round inside the outline
    float lip = 13;
    float shadow = 0; // how far below the block its shadow shows (ink, 35 %)
    BlockSplit split = BlockSplit::None;
    bool isOpenBelow = false; // the lower corners aren't rounded: tabs that stand on a panel

    bool operator==(const BlockStyle&) const = default;
};

/// A run of triangles that are drawn with one state.
struct PaintCommand {
    std::shared_ptr<const Texture> texture; // of sprites or glyphs; none for plain colour and blocks
    std::shared_ptr<const Material> material; // none: the common shader
    std::optional<Rect> clip; // in canvas units
    uint32_t firstIndex = 0, indexCount = 0;
};

/// What the graphics card keeps of a PaintList.
struct PaintCard {
    CardObject array{CardObject::Kind::VertexArray}, vertices{CardObject::Kind::Buffer},
        indices{CardObject::Kind::Buffer}, styles{CardObject::Kind::Texture};
    uint64_t version = 0;
    std::vector<Rect> bounds; // of each command, in canvas units; filled once a part is clipped
};

/// The recorded picture of a canvas. It is kept and drawn again until something in the canvas changes.
struct PaintList {
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<BlockStyle> styles;
    std::vector<PaintCommand> commands;
    uint64_t version = 0; // goes up with every change, so that the renderer knows when to upload again
    mutable PaintCard card;

    void clear();
    /// Joins the last command where texture, material and clip agree, else begins a new one.
    void add(std::span<const PaintVertex> corners, std::span<const uint32_t> triangles,
        const std::shared_ptr<const Texture>& texture, const std::shared_ptr<const Material>& material,
        const std::optional<Rect>& clip);
    uint32_t style(const BlockStyle& style); // its index, the present one if it is there already
};

/// Where a recorded picture, or some of its commands, are drawn.
struct PaintPart {
    const PaintList* list = nullptr;
    uint32_t firstCommand = 0, endCommand = UINT32_MAX;
    Mat4 matrix{1}; // canvas units to the world; for overlays to pixels from the frame's lower left corner
    std::optional<Rect> clip; // in canvas units, on top of the commands' own
    float alpha = 1;
    int order = 0; // in the world: among sprites and effects
    const Camera* camera = nullptr; // in the world: the only one that shows it; none: all do
};

} // namespace eng
