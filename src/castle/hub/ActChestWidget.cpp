#include "castle/hub/ActChestWidget.h"

#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollView.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

void ActChestWidget::Show(IContext& context, const StoryActSettingId& act)
{
    m_Context = &context;
    m_Act = act;
    m_Button->SetListener({this, &ActChestWidget::OnClick});
    const StageRewards& rewards = context.Service<StageRewards>();
    const bool isWaiting
        = rewards.GetActStageRewardsState(act, m_RewardType) == StageClearRewardState::Unlocked;
    object().setActive(isWaiting);
    if (!isWaiting)
        return;
    m_Count->SetText(std::to_string(rewards.GetNumberOfUncollectedRewards(act, m_RewardType)));
    const ChestSettingId& chest = StageRewards::GetStageClearRewardChest(act->Stages.front(), m_RewardType);
    eng::detach(LoadSprite(m_ChestImage, chest->MainIcon));
}

void ActChestWidget::OnClick()
{
    if (IsScrolling(*this))
        return;
    m_Context->Service<StageRewards>().CollectStoryActStageReward(m_Act, m_RewardType);
    Show(*m_Context, m_Act);
}

} // namespace Corvane
