#pragma once

#include "castle/CastleIds.h"
#include "castle/campaign/StageSetting.h"

namespace Corvane {

ENUMERATION(StageDifficulty, Common, Epic)

/// An ordered list of stages, and how its enemies grow.
class CastleSetting final : public SettingObject {
    DESCRIBED(CastleSetting, SettingObject)
public:
    FIELD(bool, IsUnlockedByDefault) = false;
    FIELD(bool, SaveProgress) = true;
    FIELD(LocalizedTermId, CastleName);
    FIELD(LocalizedTermId, StageTemplate); // {0}: the number of a stage
    FIELD(SettingsID<class StoryActSettingCollection>, Acts); // whose stages are those of this castle
    FIELD(std::vector<StageSettingId>, Stages); // in playing order; those of a castle without acts
    FIELD(Corvane::GameplayBehaviourSettingId, GameplayBehaviourId);
    FIELD(CalculatedAttributeProviderSetting, CommonGlobalAttributes);
    FIELD(CalculatedAttributeProviderSetting, EpicGlobalAttributes);

    void OnStart() override;

    enum class AtEnd { StayAtLast, StartAgain };
    /// The stage behind that one, or the first for a stage of another castle. None without stages.
    const StageSettingId* GetNextStage(const StageSettingId& stage, AtEnd atEnd) const;
    const StageSettingId* GetStage(int floorIndex, AtEnd atEnd) const;

    int GetStageNumber(const StageSettingId& stage) const; // from 1; 0 for a stage of another castle

    const CalculatedAttributeProviderSetting& GlobalAttributes(StageDifficulty difficulty) const
    {
        return difficulty == StageDifficulty::Epic ? EpicGlobalAttributes : CommonGlobalAttributes;
    }
    float GetEmpireDifficultyMultiplier(int firstStagePower, int playerPower, float rarityMultiplier) const;
    std::vector<int> CalculateEmpireEventStagesPower(int firstStagePower, int lastStagePower, int stageCount,
        int playerPower, float rarityMultiplier) const;
};

class CastleSettingCollection final : public SettingsCollection<CastleSetting> {
    DESCRIBED(CastleSettingCollection, SettingsCollection<CastleSetting>)
public:
    FIELD(CastleSettingId, MainCastleId);
};

} // namespace Corvane
