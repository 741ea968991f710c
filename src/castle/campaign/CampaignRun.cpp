#include "abilities/loot/TakeShare.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/RunAnalytics.h"
#include "castle/campaign/StageRewards.h"
#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"

namespace Corvane {

namespace {

/// Runs of the campaign: they bring stars, open what follows, and pay the stage's drops.
class CampaignRun final : public IRunHost, public UsesContext {
public:
    void Prepare(MatchData& match) override
    {
        auto& castle = Service<CastleService>();
        match.StageDifficulty = castle.GetSelectedDifficulty(match.LocationId);
        match.WasAlreadyFinished = castle.IsStageCleared(match.StageId, StageDifficulty::Common);
        castle.SetLastPlayed(match.LocationId, match.StageId, match.StageDifficulty);
    }

    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override
    {
        return Service<CastleService>().CalculateAttributes(match.StageId, match.StageDifficulty);
    }

    RollSession GetCards(const MatchData& match) const override
    {
        RollSession session;
        session.Rules = match.StageId->GetBonusAbilityRollRules(Context());
        session.AutoSelect = match.StageDifficulty != StageDifficulty::Common;
        session.ExclusiveChanceMultiplier = match.StageId->ExclusiveCardChanceMultiplier;
        return session;
    }

    void BattleStarts(const MatchData& match) override { RunAnalytics(Context()).StageStarts(match); }
    void WaveStarts(const MatchData& match, int waveNumber) override
    {
        const auto& waves = match.StageId->SpawnPreset->Waves;
        RunAnalytics(Context()).WaveStarts(match, waves[static_cast<size_t>(waveNumber - 1)], waveNumber);
    }

    SceneryData Finish(const MatchData& match) override
    {
        auto& castle = Service<CastleService>();
        const RunAnalytics analytics(Context());
        if (match.Win)
            analytics.StageIsWon(match);
        constexpr float LeastOfAVictory = 0.001f; // the last enemy may take the wall along: 0 is a defeat
        castle.UpdateStageData(match.StageId, match.Win ? std::max(match.WallLeft(), LeastOfAVictory) : 0,
            match.Duration, match.StageDifficulty);
        GameFinishData finish;
        finish.StageSettingId = match.StageId;
        finish.StageDifficulty = match.StageDifficulty;
        finish.RewardInfo = Service<StageRewards>().ClaimStageReward(
            match.StageId, match.StageDifficulty, match.Completion());
        if (match.Win)
            finish.NumberOfStars = castle.GetNumberOfStars(match.StageId, StageDifficulty::Common);
        analytics.StageEnds(match);
        return finish;
    }

    std::string GetTitle(const MatchData& match) const override
    {
        return Service<CastleService>().GetStageName(match.StageId);
    }
    std::string GetPlace(const MatchData& match) const override
    {
        return match.StageId->LocationName.GetTranslation();
    }
    RewardPreview GetLoot(const MatchData& match, float completion) const override
    {
        return TakeShare(
            Service<StageRewards>().GetRewards(match.StageId, match.StageDifficulty), completion);
    }
    ItemList GetDoubled(const RewardInfo& reward) const override
    {
        return Service<StageRewards>().GetDoubled(reward);
    }
    RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) override
    {
        return Service<StageRewards>().ClaimStageRewardDoubled(reward, match.StageDifficulty);
    }
};

const RegisterService<CampaignRun> Registered;

} // namespace

} // namespace Corvane
