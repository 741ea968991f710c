#include "inventory/widgets/RarityPips.h"

#include "engine/render/Palette.h"
#include "inventory/RaritySetting.h"

namespace Corvane {

namespace {

void PaintDiamond(eng::Painter& painter, eng::Vec2 centre, float reach, eng::Colour colour)
{
    const auto corner = [&](float x, float y) {
        return eng::PaintVertex{eng::Vec3(centre + eng::Vec2(x, y) * reach, 0), {}, eng::packColour(colour)};
    };
    const eng::PaintVertex corners[] = {corner(0, -1), corner(1, 0), corner(0, 1), corner(-1, 0)};
    constexpr uint32_t Triangles[] = {0, 1, 2, 0, 2, 3};
    painter.mesh(corners, Triangles);
}

} // namespace

void RarityPips::Show(const RaritySettingId& rarity)
{
    const int count = rarity.IsValid() ? rarity->SortOrder : 0;
    if (std::exchange(m_Count, count) != count)
        changed();
}

void RarityPips::paint(eng::Painter& painter) const
{
    constexpr float Step = 1.05f, Ink = 0.32f; // shares of a pip's width, and of half of it
    const eng::Rect& area = painter.area();
    const bool isColumn = area.height > area.width;
    const float size = std::min(area.width, area.height), reach = size / 2;
    const eng::Vec2 middle(area.x + area.width / 2, area.y + area.height / 2);
    for (int i = 0; i < m_Count; ++i) {
        const float along = (static_cast<float>(i) - static_cast<float>(m_Count - 1) / 2) * Step * size;
        const eng::Vec2 centre = middle + (isColumn ? eng::Vec2(0, along) : eng::Vec2(along, 0));
        PaintDiamond(painter, centre, reach, shownColour() * eng::paletteColour("ink"));
        PaintDiamond(painter, centre, reach * (1 - Ink), shownColour() * eng::paletteColour("cream-light"));
    }
}

} // namespace Corvane
