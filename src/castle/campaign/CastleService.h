#pragma once

#include "castle/ICastleService.h"
#include "castle/campaign/ICampaignMap.h"
#include "castle/campaign/StageDataV2.h"
#include "core/Lifecycle.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"

namespace Corvane {

class CastleSettingCollection;
class IAnalyticGameService;
class IInventoryController;
class ITimeService;
class StageRewards;
class StoryActs;

/// The campaign: which stages are open, what the player has achieved in them, and what a run changes. A stage
/// is cleared with the first star of a difficulty, and completed with all of them.
class CastleService final : public ICastleService,
                            public IInitializeWithContext,
                            public IStarteableWithContext {
public:
    CastleService();
    ~CastleService() override;
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    // From OnStart on.
    StoryActs& Acts() const { return *m_Acts; }
    StageRewards& Rewards() const { return *m_Rewards; }

    // --- castles and the order of their stages; an empty id stands for none
    const CastleSettingId& GetMainCastleId() const;
    bool IsCastleUnlocked(const CastleSettingId& castle) const
    {
        return m_StageData->GetCastle(castle).IsUnlocked();
    }
    CastleSettingId GetCastleSettingId(const StageSettingId& stage) const override;
    int GetNumberOfStages(const CastleSettingId& castle) const;
    int GetNumberOfCompletedStages(const CastleSettingId& castle) const;
    int GetStageNumber(const StageSettingId& stage) const override;
    int GetStageIndex(const CastleSettingId& castle, const StageSettingId& stage) const; // -1: not there
    StageSettingId GetNextStage(const StageSettingId& stage) const;
    StageSettingId GetPreviousStage(const StageSettingId& stage) const;
    int GetMainCastleStageLevel(const StageSettingId& stage) const; // its number; 0 elsewhere

    // --- how far the player is; without a difficulty, at the selected one
    int GetLastUnlockedStageIndex(const CastleSettingId& castle) const; // 0 also when none is
    StageSettingId GetLastUnlockedStageId(const CastleSettingId& castle) const;
    StageSettingId GetLastUnlockedStageId(const CastleSettingId& castle, StageDifficulty difficulty) const;
    int GetMainCastleProgressionLevel() const override;
    StageSettingId GetLastClearedMainCastleStageId() const;
    StageSettingId GetLastFullClearedStage(const CastleSettingId& castle) const; // before the first gap
    std::string GetLastStageName() const; // for mails to the support; empty before the first victory

    // --- one stage
    bool IsStageUnlocked(const StageSettingId& stage, StageDifficulty difficulty) const;
    bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const override;
    bool IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const override;
    int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const override;
    std::string GetStageName(const StageSettingId& stage) const; // "Stage 7"
    std::string GetStageCompletionTime(const StageSettingId& stage) const; // its longest run, for display
    void ShowStageInfo(const StageSettingId& stage) const;
    int GetStageCost(const StageSettingId& stage) const; // energy
    bool HasEnergyForStage(const StageSettingId& stage) const;
    BasicAttributeProviderSetting CalculateAttributes(
        const StageSettingId& stage, StageDifficulty difficulty) const override;

    // --- the difficulty: normal after every start
    StageDifficulty GetSelectedDifficulty() const { return m_CurrentDifficulty; }
    StageDifficulty GetSelectedDifficulty(const CastleSettingId& castle) const override;
    void SetDifficulty(StageDifficulty difficulty) { m_CurrentDifficulty = difficulty; }
    InventorySource GetStageSource(StageDifficulty difficulty) const override;

    // --- runs
    void SetLastPlayed(const CastleSettingId& castle, const StageSettingId& stage) override;
    StageSettingId GetLastPlayed(const CastleSettingId& castle) const; // since the start, at this difficulty
    void UpdateStageData(
        const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty) override;
    struct StarChange {
        StageStars Before = StageStars::None, After = StageStars::None;
    };
    StarChange GetCurrentStars() const { return m_LastRun; } // of the last victory's stage
    /// Whether the player went back to that stage, has won it, and left no chest there. Until another
    /// victory.
    bool IsDoneWith(const StageSettingId& stage) const;
    RewardInfo ClaimStageReward(
        const StageSettingId& stage, StageDifficulty difficulty, float stageCompletion) override;
    RewardInfo ClaimStageRewardDoubled(const RewardInfo& reward) override;

    // --- what the map still has to show of them
    void RegisterMainCastleScreen(ICampaignMap& map) { m_Map = &map; }
    void UnregisterMainCastleScreen() { m_Map = nullptr; }
    ICampaignMap* Map() const { return m_Map; } // none while the hub isn't shown
    bool DidNewStageUnlocked() const { return m_NewStageUnlocked; }
    eng::Task<> ScrollToNewlyUnlockedStage();
    bool DidNewRewardUnlocked() const { return m_NewRewardReceived; }
    eng::Task<> AnimateRewards();

    bool WasStagePlayed(const StageSettingId& stage) const override;
    void SetStagePlayed(const StageSettingId& stage) override;
    bool WasStageFinished(const StageSettingId& stage) const override;
    void SetStageFinished(const StageSettingId& stage) override;
    bool DidPassedWave(const StageSettingId& stage, int waveNumber) const override;
    void IncreasedPassedWave(const StageSettingId& stage) override;

private:
    enum class Wanted { Unlocked, Cleared };
    int LastIndex(const CastleSettingId& castle, Wanted wanted, StageDifficulty difficulty) const; // or -1
    void UnlockNextStage(const StageSettingId& won, StageDifficulty difficulty);
    void TellProgress() const;

    IContext* m_Context = nullptr;
    IInventoryController* m_Inventory = nullptr;
    ITimeService* m_TimeService = nullptr;
    IAnalyticGameService* m_Analytics = nullptr;
    StageDataV2* m_StageData = nullptr;
    const CastleSettingCollection* m_Castles = nullptr;
    ItemSettingsID m_EnergyID;
    ICampaignMap* m_Map = nullptr;
    std::unique_ptr<StoryActs> m_Acts;
    std::unique_ptr<StageRewards> m_Rewards;

    StageDifficulty m_CurrentDifficulty = StageDifficulty::Common;
    std::unordered_map<CastleSettingId, StageSettingId> m_LastPlayedStages, m_LastPlayedStagesHard;
    StarChange m_LastRun;
    StageSettingId m_WonAgain; // none when the last victory opened a new stage
    bool m_NewStageUnlocked = false;
    bool m_NewRewardReceived = false;
};

} // namespace Corvane
