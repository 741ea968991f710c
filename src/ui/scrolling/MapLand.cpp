/*
 * Makes a camera follow a scroll view, with m_Scale converting between canvas and land units.
 */
#include "ui/scrolling/MapLand.h"

namespace Corvane {

eng::Vec2 MapLand::OnMap(eng::Vec3 place) const
{
    return eng::Vec2(m_Camera->object().parent()->toLocal(place)) * m_Scale;
}

void MapLand::Follow(const eng::ScrollView& map)
{
    const eng::Object& content = map.content()->object();
    const eng::Rectangle& view = map.viewport();
    const eng::Vec3 middle = view.object().toWorld(eng::Vec3(view.area().centre(), 0));
    m_Camera->object().setLocalPosition(eng::Vec3(eng::Vec2(content.toLocal(middle)) / m_Scale, 0));
    // Half the view's height in land units: 800 high, scale 40 and zoom 2 give 800 / 160 = 5.
    m_Camera->setSize(view.size().y / (2 * m_Scale * content.localScale().x));
}

} // namespace Corvane
