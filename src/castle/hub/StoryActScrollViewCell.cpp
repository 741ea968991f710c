#include "castle/hub/StoryActScrollViewCell.h"
#include "castle/hub/StoryActPanelWidget.h"

namespace Corvane {

void StoryActScrollViewCell::show(const StoryActPair& entry)
{
    const bool isAct = entry.IsActShown();
    m_StoryActPanelWidget->object().setActive(isAct);
    m_StoryStageWidget->object().setActive(!isAct);
    if (isAct)
        m_StoryActPanelWidget->SetData(entry.StoryActSettingId, *context().CastleService);
    else
        m_StoryStageWidget->SetData(*context().CastleService, entry.StageSettingId);
}

void StoryActScrollViewCell::moveTo(float place)
{
    const eng::Rectangle& view = eng::Rectangle::require(list()->object());
    eng::Rectangle::require(object()).setPosition({(place - 0.5f) * view.size().x, 0});
}

} // namespace Corvane
