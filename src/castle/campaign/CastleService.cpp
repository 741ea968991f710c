#include "castle/campaign/CastleService.h"

#include "ads/IAnalyticGameService.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/StageInfoData.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<CastleService> Registered;

int StarsFor(float castleHealth)
{
    constexpr float Whole = 1 - 1e-6f;
    return castleHealth > Whole ? 3 : castleHealth >= 0.5f ? 2 : 1;
}

} // namespace

/// Adds new stages to the save: others look for them as they start.
eng::Task<> CastleService::OnBeforeStart(IContext&)
{
    UserData<StageDataV2>().LoadData(Settings<CastleSettingCollection>().GetAllSettingIds());
    return eng::finished();
}

void CastleService::OnStart(IContext&)
{
    TellProgress();
}

void CastleService::TellProgress() const
{
    Service<IAnalyticGameService>().SetMaxStageReachedProperty(GetMainCastleProgressionLevel());
}

// --- castles and the order of their stages

const CastleSettingId& CastleService::GetMainCastleId() const
{
    return Settings<CastleSettingCollection>().MainCastleId;
}

CastleSettingId CastleService::GetCastleSettingId(const StageSettingId& stage) const
{
    return UserData<StageDataV2>().GetCastleOf(stage).CastleSettingId;
}

int CastleService::GetNumberOfStages(const CastleSettingId& castle) const
{
    return static_cast<int>(castle->Stages.size());
}

int CastleService::GetStageNumber(const StageSettingId& stage) const
{
    return UserData<StageDataV2>().GetStage(stage).SessionStageNumber;
}

int CastleService::GetStageIndex(const CastleSettingId& castle, const StageSettingId& stage) const
{
    return castle.IsEmpty() ? -1 : castle->GetStageNumber(stage) - 1;
}

StageSettingId CastleService::GetNextStage(const StageSettingId& stage) const
{
    const std::vector<StageSettingId>& stages = GetCastleSettingId(stage)->Stages;
    const auto found = std::find(stages.begin(), stages.end(), stage);
    return found == stages.end() || found + 1 == stages.end() ? StageSettingId() : found[1];
}

StageSettingId CastleService::GetPreviousStage(const StageSettingId& stage) const
{
    const std::vector<StageSettingId>& stages = GetCastleSettingId(stage)->Stages;
    const auto found = std::find(stages.begin(), stages.end(), stage);
    return found == stages.end() || found == stages.begin() ? StageSettingId() : found[-1];
}

int CastleService::GetMainCastleStageLevel(const StageSettingId& stage) const
{
    return GetStageIndex(GetMainCastleId(), stage) + 1;
}

// --- how far the player is

int CastleService::LastIndex(const CastleSettingId& castle, Wanted wanted, StageDifficulty difficulty) const
{
    if (castle.IsEmpty())
        return -1;
    const std::vector<StageSettingId>& stages = castle->Stages;
    for (size_t i = stages.size(); i-- > 0;) {
        const bool isOne = wanted == Wanted::Unlocked ? IsStageUnlocked(stages[i], difficulty)
                                                      : IsStageCleared(stages[i], difficulty);
        if (isOne)
            return static_cast<int>(i);
    }
    return -1;
}

StageSettingId CastleService::GetLastUnlockedStageId(
    const CastleSettingId& castle, StageDifficulty difficulty) const
{
    const int index = LastIndex(castle, Wanted::Unlocked, difficulty);
    return index < 0 ? StageSettingId() : castle->Stages[static_cast<size_t>(index)];
}

int CastleService::GetMainCastleProgressionLevel() const
{
    return std::max(LastIndex(GetMainCastleId(), Wanted::Unlocked, StageDifficulty::Common), 0) + 1;
}

StageSettingId CastleService::GetLastClearedMainCastleStageId() const
{
    const int index = LastIndex(GetMainCastleId(), Wanted::Cleared, StageDifficulty::Common);
    return index < 0 ? StageSettingId() : GetMainCastleId()->Stages[static_cast<size_t>(index)];
}

StageSettingId CastleService::GetLastFullClearedStage(const CastleSettingId& castle) const
{
    StageSettingId last;
    if (castle.IsEmpty())
        return last;
    for (const StageSettingId& stage : castle->Stages) {
        if (!IsStageCompleted(stage, StageDifficulty::Common))
            break;
        last = stage;
    }
    return last;
}

std::string CastleService::GetLastStageName() const
{
    const StageSettingId stage = GetLastClearedMainCastleStageId();
    return stage.IsEmpty() ? "" : stage->GetName();
}

// --- one stage

bool CastleService::IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const
{
    const bool isHard = difficulty == StageDifficulty::Epic;
    return UserData<StageDataV2>().GetStage(stage).HasStars(isHard ? StageStars::Star4 : StageStars::Star1);
}

bool CastleService::IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const
{
    const bool isHard = difficulty == StageDifficulty::Epic;
    return UserData<StageDataV2>().GetStage(stage).HasStars(
        isHard ? StageStars::Star4 : StageStars::CommonStars);
}

bool CastleService::IsNormalDone(const StageSettingId& stage) const
{
    return stage->EpicDifficultyRule.MustBeFullyCleared ? IsStageCompleted(stage, StageDifficulty::Common)
                                                        : IsStageCleared(stage, StageDifficulty::Common);
}

bool CastleService::IsStageUnlocked(const StageSettingId& stage, StageDifficulty difficulty) const
{
    if (UserData<StageDataV2>().GetStage(stage).IsUnlocked(difficulty))
        return true;
    const StageSetting* settings = stage.GetSettings();
    if (difficulty == StageDifficulty::Common || !settings)
        return false;
    if (!IsNormalDone(stage))
        return false;
    const EpicDifficultyRule& rule = settings->EpicDifficultyRule;
    if (rule.IsFirstStage)
        return (rule.OpensAfter.IsEmpty() || IsStageCleared(rule.OpensAfter, StageDifficulty::Common)
            || IsStageCleared(stage, StageDifficulty::Epic)); // who has begun goes on
    const StageSettingId previous = GetPreviousStage(stage);
    return !previous.IsEmpty() && IsStageCleared(previous, StageDifficulty::Epic);
}

int CastleService::GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const
{
    return UserData<StageDataV2>().GetStage(stage).GetNumberOfStars(difficulty);
}

std::string CastleService::GetStageName(const StageSettingId& stage) const
{
    return GetCastleSettingId(stage)->StageTemplate.GetTranslationFormatted(GetStageNumber(stage));
}

void CastleService::ShowStageInfo(const StageSettingId& stage) const
{
    StageInfoData data;
    data.StageSettingId = stage;
    data.ShowDifficultyTabs = IsStageUnlocked(stage, StageDifficulty::Epic);
    Service<ISceneryService>().Show(Settings<GameScenerySettingCollection>().StageInfoScenery, {data});
}

std::string CastleService::GetStageCompletionTime(const StageSettingId& stage) const
{
    const int seconds = UserData<StageDataV2>().GetStage(stage).Progress.LongestRun;
    return seconds == 0 ? "" : Service<ITimeService>().GetLocalizedTime(eng::TimeSpan::ofSeconds(seconds));
}

int CastleService::GetStageCost(const StageSettingId& stage) const
{
    return stage->EnergyCost;
}

bool CastleService::HasEnergyForStage(const StageSettingId& stage) const
{
    const ItemSettingsID energy = Settings<ItemSettingsCollection>().EnergyID;
    return Service<IInventoryController>().HasEnoughItems({{energy, GetStageCost(stage)}});
}

BasicAttributeProviderSetting CastleService::CalculateAttributes(
    const StageSettingId& stage, StageDifficulty difficulty) const
{
    if (stage->AttributeRules == StageAttributeRules::UseLocal)
        return difficulty == StageDifficulty::Epic ? stage->EpicDifficultyRule.AttributeProviderSetting
                                                   : stage->AttributeProviderSetting;
    return GetCastleSettingId(stage)->GlobalAttributes(difficulty).GetAttributes(GetStageNumber(stage) - 1);
}

// --- the difficulty

StageDifficulty CastleService::GetSelectedDifficulty(const CastleSettingId& castle) const
{
    return castle == GetMainCastleId() ? m_CurrentDifficulty : StageDifficulty::Common;
}

InventorySource CastleService::GetStageSource(StageDifficulty difficulty) const
{
    return {"STORY", difficulty == StageDifficulty::Epic ? "STORY_STAGE_HARD" : "STORY_STAGE_NORMAL"};
}

// --- runs

void CastleService::SetLastPlayed(
    const CastleSettingId& castle, const StageSettingId& stage, StageDifficulty difficulty)
{
    m_LastPlayed[difficulty][castle] = stage;
}

StageSettingId CastleService::GetLastPlayed(const CastleSettingId& castle, StageDifficulty difficulty) const
{
    const auto stages = m_LastPlayed.find(difficulty);
    if (stages == m_LastPlayed.end())
        return {};
    const auto found = stages->second.find(castle);
    return found == stages->second.end() ? StageSettingId() : found->second;
}

void CastleService::UpdateStageData(
    const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty)
{
    auto& data = UserData<StageDataV2>();
    StageInfoV2& record = data.ChangeStage(stage);
    record.Progress.LongestRun
        = std::max(record.Progress.LongestRun, eng::nearestInt(static_cast<double>(duration)));
    if (castleHealth == 0) {
        data.Save();
        return;
    }
    const int stars = StarsFor(castleHealth);
    StageWin win{stage, difficulty, record.Stars()};
    win.HasOpenedNext = UnlockNextStage(stage, difficulty);

    StageStars earned = difficulty == StageDifficulty::Epic ? StageStars::Star4 : StageStars::Star1;
    if (difficulty == StageDifficulty::Common && stars >= 2)
        earned = earned | StageStars::Star2;
    if (difficulty == StageDifficulty::Common && stars == 3)
        earned = StageStars::CommonStars;
    win.After = win.Before | earned;
    record.Progress.Stars = static_cast<int>(win.After);
    data.Save();
    Messages::Publish(CampaignMessages::FINISH_STAGE, stage, stars == 3, castleHealth);
    if (win.HasOpenedNext && difficulty == StageDifficulty::Common) {
        TellProgress();
        Messages::Publish(CampaignMessages::NEW_STAGE_UNLOCKED, stage, GetNextStage(stage));
    }
    Won.tell(win);
}

bool CastleService::UnlockNextStage(const StageSettingId& won, StageDifficulty difficulty)
{
    const StageSettingId next = GetNextStage(won);
    if (next.IsEmpty() || IsStageUnlocked(next, difficulty))
        return false;
    auto& data = UserData<StageDataV2>();
    if (difficulty == StageDifficulty::Epic) {
        if (!IsStageCleared(next, StageDifficulty::Common))
            return false; // its own rule opens it once it is
        data.ChangeStage(next).HardProgress.IsUnlocked = 1;
        return true;
    }
    data.ChangeStage(next).Progress.Step = 1;
    return true;
}

// --- analytics of tutorials

bool CastleService::WasStagePlayed(const StageSettingId& stage) const
{
    return UserData<StageDataV2>().GetStage(stage).Progress.Step >= StageProgress::WAVE_OFFSET;
}

void CastleService::SetStagePlayed(const StageSettingId& stage)
{
    UserData<StageDataV2>().ChangeStage(stage).Progress.Step = StageProgress::WAVE_OFFSET;
}

bool CastleService::WasStageFinished(const StageSettingId& stage) const
{
    return UserData<StageDataV2>().GetStage(stage).Progress.Step == StageProgress::Finished;
}

void CastleService::SetStageFinished(const StageSettingId& stage)
{
    UserData<StageDataV2>().ChangeStage(stage).Progress.Step = StageProgress::Finished;
}

bool CastleService::DidPassedWave(const StageSettingId& stage, int waveNumber) const
{
    return UserData<StageDataV2>().GetStage(stage).Progress.Step - StageProgress::WAVE_OFFSET
        >= waveNumber - 1;
}

void CastleService::IncreasedPassedWave(const StageSettingId& stage)
{
    ++UserData<StageDataV2>().ChangeStage(stage).Progress.Step;
}

} // namespace Corvane
