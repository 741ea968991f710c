#include "castle/hub/ActChestWidget.h"

#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollView.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ActChestWidget::Show(CastleService& castle, const StoryActSettingId& act)
{
    m_CastleService = &castle;
    m_Act = act;
    m_Button->SetListener({this, &ActChestWidget::OnClick});
    const bool isWaiting
        = castle.Rewards().GetActStageRewardsState(act, m_RewardType) == StageClearRewardState::Unlocked;
    object().setActive(isWaiting);
    if (!isWaiting)
        return;
    m_Count->SetText(std::to_string(castle.Rewards().GetNumberOfUncollectedRewards(act, m_RewardType)));
    const ChestSettingId& chest = StageRewards::GetStageClearRewardChest(act->Stages.front(), m_RewardType);
    eng::detach(LoadSprite(m_ChestImage, chest->MainIcon));
}

void ActChestWidget::OnClick()
{
    if (IsScrolling(*this))
        return;
    m_CastleService->Rewards().CollectStoryActStageReward(m_Act, m_RewardType);
    Show(*m_CastleService, m_Act);
}

} // namespace Corvane
