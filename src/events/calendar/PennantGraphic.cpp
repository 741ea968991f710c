/*
 * Paints a flag from layers laid one over another: outline, dark body, light rim and a face in two
 * tones. The hue that Set() stores picks the palette colours, and paint() hands each layer to
 * PaintShape(), which cuts them all to the same form, so later layers leave strips of the earlier
 * ones showing.
 */
#include "events/calendar/PennantGraphic.h"

#include "engine/render/Palette.h"

namespace Corvane {

void PennantGraphic::Set(std::string_view hue, bool hasTail)
{
    m_Hue = hue;
    m_HasTail = hasTail;
    changed();
}

void PennantGraphic::paint(eng::Painter& painter) const
{
    constexpr float Line = 5, Edge = 6, Lip = 11;
    const eng::Rect& area = painter.area();
    const eng::Colour ink = eng::paletteColour("ink");
    // A hue needs three entries in the palette: "sky" asks for "sky-light", "sky" and "sky-dark".
    const eng::Colour light = eng::paletteColour(m_Hue + "-light"), base = eng::paletteColour(m_Hue),
                      dark = eng::paletteColour(m_Hue + "-dark");
    // Heights count upwards from area.y. With below = 16 and above = 5, an area 100 high leaves a
    // layer 79 high, and the dark one shows beneath it as a lip.
    const auto inset = [&](float below, float above) {
        return eng::Rect{area.x + Line, area.y + below, area.width - 2 * Line, area.height - below - above};
    };
    PaintShape(painter, area, ink, ink);
    PaintShape(painter, inset(Line, Line), dark, dark);
    PaintShape(painter, inset(Line + Lip, Line), light, light);
    PaintShape(painter, inset(Line + Lip, Line + Edge), base, eng::mix(base, dark, 0.45f));
}

/// Two halves, which meet in a line that leans.
void PennantGraphic::PaintShape(
    eng::Painter& painter, const eng::Rect& area, eng::Colour left, eng::Colour right) const
{
    constexpr float Tail = 40, Lean = 24;
    // Without a tail the notch lies on the right edge, so the same corners give a straight end.
    const float middle = area.y + area.height / 2, notch = area.right() - (m_HasTail ? Tail : 0);
    const float split = area.x + area.width * 0.55f;
    const auto corner = [](float x, float y, eng::Colour colour) {
        return eng::PaintVertex{eng::Vec3(x, y, 0), {}, eng::packColour(colour)};
    };
    const eng::Colour l = shownColour() * left, r = shownColour() * right;
    // The corners of the seam stand here twice, once in each colour; shared ones would blend the
    // halves into each other.
    const eng::PaintVertex corners[] = {
        corner(area.x, area.y, l),
        corner(split - Lean / 2, area.y, l),
        corner(split, middle, l),
        corner(split + Lean / 2, area.top(), l),
        corner(area.x, area.top(), l),
        corner(area.x, middle, l),
        corner(split - Lean / 2, area.y, r),
        corner(area.right(), area.y, r),
        corner(notch, middle, r),
        corner(area.right(), area.top(), r),
        corner(split + Lean / 2, area.top(), r),
        corner(split, middle, r),
    };
    constexpr uint32_t triangles[]
        = {0, 1, 2, 0, 2, 5, 5, 2, 3, 5, 3, 4, 6, 7, 8, 6, 8, 11, 11, 8, 9, 11, 9, 10};
    painter.mesh(corners, triangles);
}

} // namespace Corvane
