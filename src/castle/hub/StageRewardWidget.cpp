#include "castle/hub/StageRewardWidget.h"

#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollView.h"
#include "core/ui/ImageExtensions.h"
#include "device/ISoundService.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "ui/tooltips/Tooltip.h"

namespace Corvane {

void StageRewardWidget::Show(IContext& context, const StageSettingId& stage)
{
    m_Context = &context;
    m_Stage = stage;
    m_StageRewardButton->SetListener({this, &StageRewardWidget::OnClick});
    const ChestSettingId& chest = StageRewards::GetStageClearRewardChest(stage, m_RewardType);
    if (chest.IsValid())
        eng::detach(LoadSprite(m_ChestImage, chest->MainIcon));
    SwitchState(context.Service<StageRewards>().GetStageClearRewardState(stage, m_RewardType));
}

void StageRewardWidget::SwitchState(StageClearRewardState state)
{
    m_DefaultStateGroup->setActive(state == StageClearRewardState::Locked);
    m_UnclaimedStateGroup->setActive(state == StageClearRewardState::Unlocked);
    m_ClaimedStateGroup->setActive(state == StageClearRewardState::Collected);
}

eng::Task<> StageRewardWidget::PlayRewardUnlockAnim()
{
    constexpr float Start = 2.2f;
    constexpr double Seconds = 0.26;
    ISoundService::PlayNow(m_ChestRewardAudio, SoundOf::Interface);
    eng::Object& chest = *m_UnclaimedStateGroup;
    eng::tween::kill(chest);
    chest.setLocalScale(eng::Vec3(Start));
    return eng::tween::scale(chest, 1, Seconds).ease(eng::Ease::OutBack).on(eng::Clock::Real).ended();
}

void StageRewardWidget::OnClick()
{
    if (IsScrolling(*this))
        return;
    StageRewards& rewards = m_Context->Service<StageRewards>();
    if (rewards.GetStageClearRewardState(m_Stage, m_RewardType) != StageClearRewardState::Unlocked)
        return TellContents();
    SwitchState(StageClearRewardState::Collected);
    rewards.CollectStageReward(m_Stage, m_RewardType);
}

void StageRewardWidget::TellContents()
{
    TooltipScreenSceneryData told;
    told.Item = {ItemSettingsID(StageRewards::GetStageClearRewardChest(m_Stage, m_RewardType).GetGuid())};
    told.Anchor = &eng::Rectangle::require(object());
    ShowTooltip(*m_Context, std::move(told));
}

} // namespace Corvane
