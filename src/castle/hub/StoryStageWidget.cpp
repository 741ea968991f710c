#include "castle/hub/StoryStageWidget.h"

#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollView.h"
#include "engine/tasks/Join.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"

namespace Corvane {

void StoryStageWidget::SetData(IContext& context, const StageSettingId& stage)
{
    m_Context = &context;
    m_Stage = stage;
    const auto& castle = context.Service<CastleService>();
    const StageDifficulty difficulty = castle.GetSelectedDifficulty();
    const auto& story = context.Service<StoryActs>();
    if (const StoryActSettingId act = story.GetActFromStage(stage, difficulty); !act.IsEmpty())
        m_ActName->SetText(act->GetStoryActNumber() + " · " + stage->LocationName.GetTranslation());
    if (stage == story.GetLastStage(difficulty)
        && castle.IsStageCleared(stage, difficulty)) // what comes next
        m_ActName->SetText(eng::translate(
            castle.IsStageCleared(stage, StageDifficulty::Epic) ? "CAMPAIGN_WON_HARD" : "CAMPAIGN_WON"));
    m_StageNumber->SetText(castle.GetStageName(stage));
    m_BossStageGroup->object().setActive(stage->IsBossStage());
    m_BossStageGroup->setAlpha(castle.IsStageUnlocked(stage, difficulty) ? 1 : LockedBossAlpha);
    m_HardGroup->setActive(difficulty == StageDifficulty::Epic);

    for (const eng::Handle<StageRewardWidget>& reward : m_Rewards) {
        const bool isHard = reward->Type() == StageClearRewardType::Fourth;
        reward->object().setActive(isHard == (difficulty == StageDifficulty::Epic));
        reward->Show(context, stage);
    }
    m_StageInfoButton->SetListener({this, &StoryStageWidget::OpenStageInfoScreen});
}

eng::Task<> StoryStageWidget::AnimateRewards()
{
    constexpr double Between = 0.15; // seconds
    const eng::CancelToken life = eng::life(*this);
    const StageWin& win = m_Context->Service<CampaignNews>().LastWin();
    std::vector<eng::Handle<StageRewardWidget>> isNew;
    for (const eng::Handle<StageRewardWidget>& reward : m_Rewards)
        if (const StageStars star = StarOf(reward->Type()); HasAll(win.After, star)
            && !HasAll(win.Before, star)
            && m_Context->Service<StageRewards>().GetStageClearRewardState(m_Stage, reward->Type())
                == StageClearRewardState::Unlocked)
            isNew.push_back(reward);
    for (const eng::Handle<StageRewardWidget>& reward : isNew)
        reward->SwitchState(StageClearRewardState::Locked);
    std::vector<eng::Task<>> animations;
    for (const eng::Handle<StageRewardWidget>& reward : isNew) {
        co_await eng::delay(Between, eng::Clock::Real, life);
        if (m_Stage != win.Stage)
            break; // the player has scrolled on, and this shows another one
        reward->SwitchState(StageClearRewardState::Unlocked);
        animations.push_back(reward->PlayRewardUnlockAnim());
    }
    co_await eng::all(std::move(animations));
}

void StoryStageWidget::OpenStageInfoScreen()
{
    if (!IsScrolling(*this))
        m_Context->Service<CastleService>().ShowStageInfo(m_Stage);
}

} // namespace Corvane
