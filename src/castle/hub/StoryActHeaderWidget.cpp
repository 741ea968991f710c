#include "castle/hub/StoryActHeaderWidget.h"

#include "castle/campaign/CampaignList.h"
#include "castle/campaign/StoryActs.h"
#include "framework/IContext.h"

namespace Corvane {

void StoryActHeaderWidget::SetListeners(
    const eng::Callback<>& onOpenStory, const eng::Callback<>& onCollapseAct)
{
    m_OpenStoryButton->SetListener(onOpenStory);
    m_CollapseActButton->SetListener(onCollapseAct);
}

void StoryActHeaderWidget::SetData(const StoryActSettingId& act, IContext& context)
{
    const auto& acts = context.Service<StoryActs>();
    const auto& list = context.Service<CampaignList>();
    const std::string stages = act->GetStoryActStagesRange(); // none while it is only announced
    m_ActNumber->SetText(act->GetStoryActNumber() + (stages.empty() ? "" : " · " + stages));
    m_ActName->SetText(act->GetStoryActName());
    const eng::Int2 stars = acts.GetStarsFromAct(act);
    m_ActStars->SetText(act->GetActStars(stars));
    m_StarBar->setFillAmount(static_cast<float>(stars.x) / static_cast<float>(std::max(stars.y, 1)));
    const bool hasOthers = acts.GetActs(acts.DifficultyOf(act)).size() > 1;
    m_CollapseActButton->object().setActive(
        hasOthers && !list.IsStoryActShown(act) && list.CanCollapseAct(act));
    m_RewardNotification->setActive(acts.CanCollectActReward(act));
}

} // namespace Corvane
