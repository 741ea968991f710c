/*
 * Reports the course of a campaign run to analytics. StageStarts and StageEnds send a general
 * event for each call, while the tutorial steps pass three tests: the setting asks for it, the
 * stage is new, and CastleService has no record of the step yet. That record is made just before
 * the step is sent, so a repeated call returns early.
 */
#include "castle/campaign/RunAnalytics.h"

#include "ads/IAnalyticGameService.h"
#include "battle/run/MatchData.h"
#include "castle/BattleOutfit.h"
#include "castle/campaign/CastleService.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

const char* ModeOf(StageDifficulty difficulty)
{
    return difficulty == StageDifficulty::Epic ? "hard" : "normal";
}

} // namespace

RunAnalytics::RunAnalytics(IContext& context)
    : m_Context(context)
    , m_Analytics(context.Service<IAnalyticGameService>())
    , m_Castle(context.Service<CastleService>())
{
}

bool RunAnalytics::IsNew(const MatchData& match) const
{
    // Asks for the common difficulty whatever the run's own is, so a hard run of a stage cleared
    // on common sends no tutorial steps.
    return !m_Castle.IsStageCleared(match.StageId, StageDifficulty::Common);
}

void RunAnalytics::StageStarts(const MatchData& match) const
{
    // Sent ahead of the tests below, so replayed stages are reported too.
    m_Analytics.StageStart({
        .StageNumber = m_Castle.GetStageNumber(match.StageId),
        .Mode = ModeOf(match.StageDifficulty),
        .SpawnPreset = match.StageId->SpawnPreset.ToString(),
        .Outfit = GetBattleOutfit(m_Context),
        .Cleared = match.WasAlreadyFinished,
    });
    const StageSetting& stage = *match.StageId;
    if (!stage.m_SendStartAnalytics || !IsNew(match) || m_Castle.WasStagePlayed(match.StageId))
        return;
    m_Castle.SetStagePlayed(match.StageId);
    m_Analytics.TutorialStep(stage.StepNumberStart, stage.StepNameStart);
}

void RunAnalytics::WaveStarts(const MatchData& match, const EnemyWaveSetup& wave, int waveNumber) const
{
    if (!wave.m_SendAnalytics || !IsNew(match) || m_Castle.DidPassedWave(match.StageId, waveNumber))
        return;
    // Moves the stage's count of passed waves on by one, which DidPassedWave is asked about above.
    m_Castle.IncreasedPassedWave(match.StageId);
    m_Analytics.TutorialStep(wave.StepNumber, wave.StepName);
}

// Has to run before the win is recorded: after that IsNew is false and the last step would be
// lost.
void RunAnalytics::StageIsWon(const MatchData& match) const
{
    const StageSetting& stage = *match.StageId;
    if (!stage.m_SendEndAnalytics || !IsNew(match) || m_Castle.WasStageFinished(match.StageId))
        return;
    m_Castle.SetStageFinished(match.StageId);
    m_Analytics.TutorialStep(stage.StepNumberEnd, stage.StepNameEnd);
}

void RunAnalytics::StageEnds(const MatchData& match) const
{
    // Wave counts from 0 in the match and from 1 in the report, so a run that ends in its first
    // wave reports 1.
    m_Analytics.StageEnd({
        .StageNumber = m_Castle.GetStageNumber(match.StageId),
        .Mode = ModeOf(match.StageDifficulty),
        .Won = match.Win,
        .Wave = match.Wave + 1,
        .HealthMax = match.MaxHealth,
        .HealthLeft = match.Health,
        .Dice = match.DicesUsed,
        .HeroesJson = match.GetSpawnedHeroesJson(),
        .MainWeapon = match.GetMainWeapon(),
    });
}

} // namespace Corvane
