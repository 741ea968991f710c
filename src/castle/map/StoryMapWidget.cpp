#include "castle/map/StoryMapWidget.h"

#include "castle/campaign/StoryActs.h"
#include "framework/IContext.h"

namespace Corvane {

void StoryMapWidget::Initialize(IContext& context)
{
    m_Field = context.Services().Require<StoryMapField>();
    m_ActScrollView->Filling.add({this, &StoryMapWidget::OnListFilled});
    m_ActScrollView->Changed.add({this, &StoryMapWidget::OnEntryChanged});
    m_View->moved.add({this, &StoryMapWidget::OnUpdatePosition});
}

eng::Task<> StoryMapWidget::OnSetupBeforeShow(const DependencyLocator&)
{
    std::vector<StoryActSettingId> acts;
    for (const StageDifficulty difficulty : {StageDifficulty::Common, StageDifficulty::Epic})
        for (const StoryActSettingId& act : Service<StoryActs>().GetActs(difficulty))
            acts.push_back(act);
    return m_Field->LoadLands(acts);
}

eng::Vec2 StoryMapWidget::PlaceOf(float entry) const
{
    m_Field->Spread(m_View->context().Folding, m_View->context().Spread);
    const float scroll = m_Field->ScrollAt(m_View->position());
    return eng::Rectangle::require(m_View->object())
        .toLocal(m_Field->OnScreen(m_Field->PlaceOf(entry, scroll)))
        .value_or(eng::Vec2(0));
}

void StoryMapWidget::OnUpdatePosition(float position)
{
    if (m_View->count() == 0)
        return;
    const float scroll = m_Field->ScrollAt(position);
    m_Field->Scroll(scroll);
    m_Field->PlaceCommander(m_Newest, scroll);
    const eng::Vec2 chosen = PlaceOf(std::round(position));
    m_Mark->setPosition(chosen);
    m_Buttons->setPosition(
        chosen + eng::Vec2(0, IsInTheWay(eng::nearestInt(position)) ? 2 * m_ButtonsBelow + 20 : 0));
}

bool StoryMapWidget::IsInTheWay(int chosen) const
{
    const eng::Vec2 buttons = PlaceOf(static_cast<float>(chosen)) - eng::Vec2(0, m_ButtonsBelow);
    for (int entry = std::max(chosen - 3, 0); entry < chosen; ++entry) {
        const eng::Vec2 distance = glm::abs(PlaceOf(static_cast<float>(entry)) - buttons);
        if (distance.x < 200 && distance.y < 108) // half of the buttons, and an entry
            return true;
    }
    return false;
}

} // namespace Corvane
