#include "castle/map/StoryMapWidget.h"

#include "framework/IContext.h"

namespace Corvane {

void StoryMapWidget::Initialize(IContext& context)
{
    m_Field = context.Services().Require<StoryMapField>();
    m_ActScrollView->Changed.add({this, &StoryMapWidget::OnEntryChanged});
    m_View->moved.add({this, &StoryMapWidget::OnUpdatePosition});
}

eng::Vec2 StoryMapWidget::PlaceOf(float entry) const
{
    const float scroll = m_Field->ScrollAt(m_View->position(), m_View->count());
    return eng::Rectangle::require(m_View->object())
        .toLocal(m_Field->OnScreen(m_Field->PlaceOf(entry, scroll)))
        .value_or(eng::Vec2(0));
}

void StoryMapWidget::OnUpdatePosition(float position)
{
    const float scroll = m_Field->ScrollAt(position, m_View->count());
    m_Field->Scroll(scroll);
    m_Field->PlaceCommander(m_Newest, scroll);
    const eng::Vec2 chosen = PlaceOf(std::round(position));
    m_Mark->setPosition(chosen);
    m_Buttons->setPosition(chosen);
}

} // namespace Corvane
