#include "castle/hub/StoryActScrollViewCell.h"
#include "castle/hub/StoryActPanelWidget.h"

namespace Corvane {

void StoryActScrollViewCell::show(const StoryActPair& entry)
{
    m_Entry = entry;
    const bool isAct = entry.IsActShown();
    m_StoryActPanelWidget->object().setActive(isAct);
    m_StoryStageWidget->object().setActive(!isAct);
    if (isAct)
        m_StoryActPanelWidget->SetData(entry.StoryActSettingId, *context().Game);
    else
        m_StoryStageWidget->SetData(*context().Game, entry.StageSettingId);
}

void StoryActScrollViewCell::moveTo(float place)
{
    const eng::Rectangle& view = eng::Rectangle::require(list()->object());
    const float spread = context().SpreadOf(m_Entry); // a stage comes out of its act, and goes back into it
    eng::Rectangle::require(object()).setPosition({(place - 0.5f) * view.size().x * spread, 0});
    object().setLocalScale(eng::Vec3(0.7f + 0.3f * spread));
    m_Group->setAlpha(spread);
}

} // namespace Corvane
