#pragma once

#include "engine/render/PaintList.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Fill.h"

namespace eng {

struct Sprite;

/// A canvas' picture as one of its elements sees it: all places are in the element's own units, with its
/// pivot at 0. It adds what the groups and scroll views above do to the element.
class Painter {
public:
    Painter(PaintList& list, const Rect& area, const TextBrush& brush)
        : m_list(list)
        , m_area(area)
        , m_brush(brush)
    {
    }

    const Rect& area() const { return m_area; } // the element's rectangle

    void rectangle(const Rect& place, Colour colour, const Fill& fill = {});
    void sprite(const Rect& place, const Sprite& sprite, Colour colour, const Fill& fill = {});
    /// The sprite's shape in one colour.
    void silhouette(const Rect& place, const Sprite& sprite, Colour colour, const Fill& fill = {});
    /// Its shadow reaches below the place.
    void block(const Rect& place, float radius, const BlockStyle& style, Colour tint, const Fill& fill = {});
    /// Only what of the block lies in `part`.
    void blockPart(const Rect& place, float radius, const BlockStyle& style, Colour tint, const Rect& part);
    /// `lowerLeft`: of the text's box.
    void text(const TextLayout& layout, Vec2 lowerLeft, std::span<const float> characterAlphas = {});
    void mesh(std::span<const PaintVertex> corners, std::span<const uint32_t> triangles,
        const std::shared_ptr<const Texture>& texture = {});

private:
    struct Look {
        Colour colour;
        PaintKind kind = PaintKind::Sprite;
        Vec4 detail{0};
    };
    Look lookOf(const Rect& place, float radius, const BlockStyle& style, Colour tint);
    void sprite(const Rect& place, const Sprite& sprite, const Look& look, const Fill& fill);
    /// `uvLow` and `uvHigh` hold at the place's lower left and upper right corner.
    void shape(const FilledShape& shape, const Rect& place, Vec2 uvLow, Vec2 uvHigh, const Look& look,
        const std::shared_ptr<const Texture>& texture);
    Vec3 toCanvas(Vec2 point) const { return Vec3(m_brush.place * Vec4(point, 0, 1)); }

    PaintList& m_list;
    Rect m_area;
    const TextBrush& m_brush;
};

} // namespace eng
