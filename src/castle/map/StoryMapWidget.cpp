#include "castle/map/StoryMapWidget.h"

#include "battle/hud/StageHeroes.h"
#include "castle/campaign/StoryActs.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"

namespace Corvane {

void StoryMapWidget::Initialize(IContext&)
{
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
    auto& field = Service<StoryMapField>();
    std::vector<eng::Task<>> loads;
    loads.push_back(field.LoadLands(acts));
    loads.push_back(field.object().get<StageHeroes>()->ShowLeader(Context()));
    return eng::all(std::move(loads));
}

eng::Vec2 StoryMapWidget::PlaceOf(float entry) const
{
    Service<StoryMapField>().Spread(m_View->context().Folding, m_View->context().Spread);
    const float scroll = Service<StoryMapField>().ScrollAt(m_View->position());
    return eng::Rectangle::require(m_View->object())
        .toLocal(Service<StoryMapField>().OnScreen(Service<StoryMapField>().PlaceOf(entry, scroll)))
        .value_or(eng::Vec2(0));
}

void StoryMapWidget::OnUpdatePosition(float position)
{
    if (m_View->count() == 0)
        return;
    const float scroll = Service<StoryMapField>().ScrollAt(position);
    Service<StoryMapField>().Scroll(scroll);
    Service<StoryMapField>().PlaceCommander(m_Newest, scroll);
    const int entry = eng::nearestInt(position);
    const eng::Vec2 chosen = PlaceOf(static_cast<float>(entry));
    m_Mark->setPosition(chosen);
    const float besideCommander = entry == m_Newest ? 64 : 0; // his face stays in sight
    m_Buttons->setPosition(
        chosen + (IsInTheWay(entry) ? eng::Vec2(besideCommander, 2 * m_ButtonsBelow + 20) : eng::Vec2(0)));
}

/// The land moves under its entries when the window changes.
void StoryMapWidget::OnUpdate(float, bool)
{
    if (m_View->count() == 0 || m_View->isMoving())
        return;
    const float position = m_View->position();
    if (glm::distance(PlaceOf(std::round(position)), m_Mark->position()) > 1)
        m_View->setPosition(position);
}

bool StoryMapWidget::IsInTheWay(int chosen) const
{
    constexpr float BarBelow = 290; // and half of the buttons
    const eng::Vec2 buttons = PlaceOf(static_cast<float>(chosen)) - eng::Vec2(0, m_ButtonsBelow);
    if (buttons.y < BarBelow - eng::Rectangle::require(m_View->object()).size().y / 2)
        return true;
    for (int entry = std::max(chosen - 3, 0); entry < chosen; ++entry) {
        const eng::Vec2 distance = glm::abs(PlaceOf(static_cast<float>(entry)) - buttons);
        if (distance.x < 200 && distance.y < 108) // half of the buttons, and an entry
            return true;
    }
    return false;
}

} // namespace Corvane
