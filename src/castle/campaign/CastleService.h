#pragma once

#include "castle/ICastleService.h"
#include "castle/campaign/StageDataV2.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"

#include <map>

namespace Corvane {

/// A victory, with the stars that its stage had before and has now.
struct StageWin {
    StageSettingId Stage;
    Corvane::StageDifficulty Difficulty = Corvane::StageDifficulty::Common;
    StageStars Before = StageStars::None, After = StageStars::None;
    bool HasOpenedNext = false;
};

/// The campaign: which stages are open, what the player has achieved in them, and what a run changes. A stage
/// is cleared with the first star of a difficulty, and completed with all of them.
class CastleService final : public ICastleService,
                            public IBeforeServiceStartAsync,
                            public IStarteableWithContext,
                            public UsesContext {
public:
    eng::Task<> OnBeforeStart(IContext& context) override;
    void OnStart(IContext& context) override;

    // --- castles and the order of their stages; an empty id stands for none
    const CastleSettingId& GetMainCastleId() const;
    bool IsCastleUnlocked(const CastleSettingId& castle) const
    {
        return UserData<StageDataV2>().GetCastle(castle).IsUnlocked();
    }
    CastleSettingId GetCastleSettingId(const StageSettingId& stage) const override;
    int GetNumberOfStages(const CastleSettingId& castle) const;
    int GetStageNumber(const StageSettingId& stage) const override;
    int GetStageIndex(const CastleSettingId& castle, const StageSettingId& stage) const; // -1: not there
    StageSettingId GetNextStage(const StageSettingId& stage) const;
    StageSettingId GetPreviousStage(const StageSettingId& stage) const;
    int GetMainCastleStageLevel(const StageSettingId& stage) const; // its number; 0 elsewhere

    // --- how far the player is
    StageSettingId GetLastUnlockedStageId(const CastleSettingId& castle, StageDifficulty difficulty) const;
    int GetMainCastleProgressionLevel() const override;
    StageSettingId GetLastClearedMainCastleStageId() const;
    StageSettingId GetLastFullClearedStage(const CastleSettingId& castle) const; // before the first gap
    std::string GetLastStageName() const; // for mails to the support; empty before the first victory

    // --- one stage
    bool IsStageUnlocked(const StageSettingId& stage, StageDifficulty difficulty) const;
    bool IsStageCleared(const StageSettingId& stage, StageDifficulty difficulty) const override;
    bool IsStageCompleted(const StageSettingId& stage, StageDifficulty difficulty) const override;
    bool IsNormalDone(const StageSettingId& stage) const; // as far as its hard difficulty asks for
    int GetNumberOfStars(const StageSettingId& stage, StageDifficulty difficulty) const override;
    std::string GetStageName(const StageSettingId& stage) const; // "Stage 7"
    std::string GetStageCompletionTime(const StageSettingId& stage) const; // its longest run, for display
    void ShowStageInfo(const StageSettingId& stage) const;
    int GetStageCost(const StageSettingId& stage) const; // energy
    bool HasEnergyForStage(const StageSettingId& stage) const;
    /// For its enemies.
    BasicAttributeProviderSetting CalculateAttributes(
        const StageSettingId& stage, StageDifficulty difficulty) const;

    // --- the difficulty, until the game is closed
    StageDifficulty GetSelectedDifficulty() const { return m_CurrentDifficulty; }
    StageDifficulty GetSelectedDifficulty(const CastleSettingId& castle) const override;
    void SetDifficulty(StageDifficulty difficulty) { m_CurrentDifficulty = difficulty; }
    InventorySource GetStageSource(StageDifficulty difficulty) const override;

    // --- runs
    void SetLastPlayed(
        const CastleSettingId& castle, const StageSettingId& stage, StageDifficulty difficulty);
    /// Since the start; none before the first run.
    StageSettingId GetLastPlayed(const CastleSettingId& castle, StageDifficulty difficulty) const;
    /// `castleHealth`: the wall's share that is left, 0 to 1; exactly 0 is a defeat, whatever the wall had.
    /// A victory earns stars and opens what follows. `duration` in seconds.
    void UpdateStageData(
        const StageSettingId& stage, float castleHealth, float duration, StageDifficulty difficulty);
    eng::Notice<const StageWin&> Won; // once it is saved

    // --- the steps of tutorials that analytics hears of once
    bool WasStagePlayed(const StageSettingId& stage) const;
    void SetStagePlayed(const StageSettingId& stage);
    bool WasStageFinished(const StageSettingId& stage) const;
    void SetStageFinished(const StageSettingId& stage);
    bool DidPassedWave(const StageSettingId& stage, int waveNumber) const;
    void IncreasedPassedWave(const StageSettingId& stage);

private:
    enum class Wanted { Unlocked, Cleared };
    int LastIndex(const CastleSettingId& castle, Wanted wanted, StageDifficulty difficulty) const; // or -1
    bool UnlockNextStage(const StageSettingId& won, StageDifficulty difficulty); // false: nothing new
    void TellProgress() const;

    StageDifficulty m_CurrentDifficulty = StageDifficulty::Common;
    std::map<StageDifficulty, std::unordered_map<CastleSettingId, StageSettingId>> m_LastPlayed;
};

} // namespace Corvane
