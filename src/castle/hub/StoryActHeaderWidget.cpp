#include "castle/hub/StoryActHeaderWidget.h"

#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"

namespace Corvane {

void StoryActHeaderWidget::SetListeners(
    const eng::Callback<>& onOpenStory, const eng::Callback<>& onCollapseAct)
{
    m_OpenStoryButton->SetListener(onOpenStory);
    m_CollapseActButton->SetListener(onCollapseAct);
}

void StoryActHeaderWidget::SetData(const StoryActSettingId& act, CastleService& castle)
{
    StoryActs& acts = castle.Acts();
    m_ActNumber->SetText(act->GetStoryActNumber());
    m_ActName->SetText(act->GetStoryActName());
    m_ActStars->SetText(act->GetActStars(acts.GetStarsFromAct(act)));
    m_CollapseActButton->object().setActive(!acts.IsStoryActShown(act) && acts.CanCollapseAct(act));
    m_RewardNotification->setActive(acts.CanCollectActReward(act));
}

} // namespace Corvane
