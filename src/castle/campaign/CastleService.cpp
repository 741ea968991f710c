#include "castle/campaign/CastleService.h"

#include "ads/IAnalyticGameService.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/StageInfoData.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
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

CastleService::CastleService() = default;
CastleService::~CastleService() = default;

void CastleService::Initialize(IContext& context)
{
    m_Context = &context;
    m_Inventory = context.Services().Require<IInventoryController>();
    m_TimeService = context.Services().Require<ITimeService>();
    m_Analytics = context.Services().Require<IAnalyticGameService>();
}

void CastleService::OnStart(IContext& context)
{
    m_EnergyID = context.Settings().Require<ItemSettingsCollection>()->EnergyID;
    m_Castles = context.Settings().Require<CastleSettingCollection>();
    m_StageData = context.UserData().Require<StageDataV2>();
    m_StageData->LoadData(m_Castles->GetAllSettingIds());
    m_Acts = std::make_unique<StoryActs>(*this, *m_StageData, context);
    m_Rewards = std::make_unique<StageRewards>(*this, *m_StageData, context);
    m_Acts->Start();
    TellProgress();
}

void CastleService::TellProgress() const
{
    m_Analytics->SetMaxStageReachedProperty(GetMainCastleProgressionLevel());
}

// --- castles and the order of their stages

const CastleSettingId& CastleService::GetMainCastleId() const
{
    return m_Castles->MainCastleId;
}

CastleSettingId CastleService::GetCastleSettingId(const StageSettingId& stage) const
{
    return m_StageData->GetCastleOf(stage).CastleSettingId;
}

int CastleService::GetNumberOfStages(const CastleSettingId& castle) const
{
    return static_cast<int>(m_StageData->GetCastle(castle).Stages.size());
}

int CastleService::GetNumberOfCompletedStages(const CastleSettingId& castle) const
{
    const std::vector<StageInfoV2>& stages = m_StageData->GetCastle(castle).Stages;
    return static_cast<int>(std::count_if(stages.begin(), stages.end(),
        [](const StageInfoV2& stage) { return stage.HasStars(StageStars::CommonStars); }));
}

int CastleService::GetStageNumber(const StageSettingId& stage) const
{
    return m_StageData->GetStage(stage).SessionStageNumber;
}

int CastleService::GetStageIndex(const CastleSettingId& castle, const StageSettingId& stage) const
{
    if (castle.IsEmpty())
        return -1;
    const std::vector<StageSettingId>& stages = castle->Stages;
    const auto found = std::find(stages.begin(), stages.end(), stage);
    return found == stages.end() ? -1 : static_cast<int>(found - stages.begin());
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

int CastleService::GetLastUnlockedStageIndex(const CastleSettingId& castle) const
{
    return std::max(LastIndex(castle, Wanted::Unlocked, m_CurrentDifficulty), 0);
}

StageSettingId CastleService::GetLastUnlockedStageId(const CastleSettingId& castle) const
{
    return GetLastUnlockedStageId(castle, m_CurrentDifficulty);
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
    return m_StageData->GetStage(stage).HasStars(isHard ? StageStars::Star4 : StageStars::Star1);
}

bool CastleService::IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const
{
    const bool isHard = difficulty == StageDifficulty::Epic;
    return m_StageData->GetStage(stage).HasStars(isHard ? StageStars::Star4 : StageStars::CommonStars);
}

bool CastleService::IsStageUnlocked(const StageSettingId& stage, StageDifficulty difficulty) const
{
    if (m_StageData->GetStage(stage).IsUnlocked(difficulty))
        return true;
    const StageSetting* settings = stage.GetSettings();
    if (difficulty == StageDifficulty::Common || !settings)
        return false;
    const EpicDifficultyRule& rule = settings->EpicDifficultyRule;
    const bool isNormalDone = rule.MustBeFullyCleared ? IsStageCompleted(stage, StageDifficulty::Common)
                                                      : IsStageCleared(stage, StageDifficulty::Common);
    if (!isNormalDone || rule.IsFirstStage)
        return isNormalDone;
    const StageSettingId previous = GetPreviousStage(stage);
    return !previous.IsEmpty() && IsStageCleared(previous, StageDifficulty::Epic);
}

int CastleService::GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const
{
    return m_StageData->GetStage(stage).GetNumberOfStars(difficulty);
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
    m_Context->Services().Require<ISceneryService>()->Show(
        m_Context->Settings().Require<GameScenerySettingCollection>()->StageInfoScenery, {data});
}

std::string CastleService::GetStageCompletionTime(const StageSettingId& stage) const
{
    return m_TimeService->GetLocalizedTime(eng::TimeSpan::ofSeconds(m_StageData->GetStage(stage).D.w));
}

int CastleService::GetStageCost(const StageSettingId& stage) const
{
    return stage->EnergyCost;
}

bool CastleService::HasEnergyForStage(const StageSettingId& stage) const
{
    return m_Inventory->HasEnoughItems({{m_EnergyID, GetStageCost(stage)}});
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

void CastleService::SetLastPlayed(const CastleSettingId& castle, const StageSettingId& stage)
{
    const bool isHard = m_CurrentDifficulty == StageDifficulty::Epic;
    (isHard ? m_LastPlayedStagesHard : m_LastPlayedStages)[castle] = stage;
}

StageSettingId CastleService::GetLastPlayed(const CastleSettingId& castle) const
{
    const bool isHard = m_CurrentDifficulty == StageDifficulty::Epic;
    const auto& stages = isHard ? m_LastPlayedStagesHard : m_LastPlayedStages;
    const auto found = stages.find(castle);
    return found == stages.end() ? StageSettingId() : found->second;
}

void CastleService::UpdateStageData(
    const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty)
{
    StageInfoV2& record = m_StageData->ChangeStage(stage);
    record.D.w = std::max(record.D.w, eng::nearestInt(static_cast<double>(duration)));
    if (castleHealth == 0) {
        m_StageData->Save();
        return;
    }
    const int stars = StarsFor(castleHealth);
    Messages::Publish(CampaignMessages::FINISH_STAGE, stage, stars == 3, castleHealth);
    UnlockNextStage(stage, difficulty);
    m_WonAgain = m_NewStageUnlocked ? StageSettingId() : stage;

    StageStars earned = difficulty == StageDifficulty::Epic ? StageStars::Star4 : StageStars::Star1;
    if (difficulty == StageDifficulty::Common && stars >= 2)
        earned = earned | StageStars::Star2;
    if (difficulty == StageDifficulty::Common && stars == 3)
        earned = StageStars::CommonStars;
    m_LastRun = {record.Stars(), record.Stars() | earned};
    record.D.y = static_cast<int>(m_LastRun.After);
    m_NewRewardReceived = m_LastRun.Before != m_LastRun.After;
    m_StageData->Save();
    m_Acts->CheckNewActUnlock();
}

bool CastleService::IsDoneWith(const StageSettingId& stage) const
{
    const StageInfoV2& record = m_StageData->GetStage(stage);
    return m_WonAgain == stage && std::ranges::none_of(AllChests, [&](StageClearRewardType chest) {
        return record.GetChestState(chest) == StageClearRewardState::Unlocked;
    });
}

RewardInfo CastleService::ClaimStageReward(
    const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion)
{
    return m_Rewards->ClaimStageReward(stage, difficulty, stageCompletion);
}

RewardInfo CastleService::ClaimStageRewardDoubled(const RewardInfo& reward)
{
    return m_Rewards->ClaimStageRewardDoubled(reward);
}

void CastleService::UnlockNextStage(const StageSettingId& won, StageDifficulty difficulty)
{
    const StageSettingId next = GetNextStage(won);
    if (next.IsEmpty() || IsStageUnlocked(next, difficulty))
        return;
    if (difficulty == StageDifficulty::Epic) {
        if (!IsStageCleared(next, StageDifficulty::Common))
            return; // its own rule opens it once it is
        m_StageData->ChangeStage(next).D2.x = 1;
        m_NewStageUnlocked = true;
        return;
    }
    m_StageData->ChangeStage(next).D.x = 1;
    m_NewStageUnlocked = true;
    TellProgress();
    Messages::Publish(CampaignMessages::NEW_STAGE_UNLOCKED, won, next);
}

eng::Task<> CastleService::ScrollToNewlyUnlockedStage()
{
    if (!m_Map)
        co_return; // the hub will ask again
    m_NewStageUnlocked = false;
    co_await m_Map->ScrollToStage();
}

eng::Task<> CastleService::AnimateRewards()
{
    m_NewRewardReceived = false;
    if (m_Map)
        co_await m_Map->AnimateReward();
}

// --- analytics of tutorials

bool CastleService::WasStagePlayed(const StageSettingId& stage) const
{
    return m_StageData->GetStage(stage).D.x >= StageInfoV2::WAVE_OFFSET;
}

void CastleService::SetStagePlayed(const StageSettingId& stage)
{
    m_StageData->ChangeStage(stage).D.x = StageInfoV2::WAVE_OFFSET;
}

bool CastleService::WasStageFinished(const StageSettingId& stage) const
{
    return m_StageData->GetStage(stage).D.x == StageInfoV2::Finished;
}

void CastleService::SetStageFinished(const StageSettingId& stage)
{
    m_StageData->ChangeStage(stage).D.x = StageInfoV2::Finished;
}

bool CastleService::DidPassedWave(const StageSettingId& stage, int waveNumber) const
{
    return m_StageData->GetStage(stage).D.x - StageInfoV2::WAVE_OFFSET >= waveNumber - 1;
}

void CastleService::IncreasedPassedWave(const StageSettingId& stage)
{
    ++m_StageData->ChangeStage(stage).D.x;
}

} // namespace Corvane
