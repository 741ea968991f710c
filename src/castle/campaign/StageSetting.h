#pragma once

#include "abilities/bonus/RollRules.h"
#include "battle/run/spawning/SpawnSetting.h"
#include "castle/CastleIds.h"
#include "castle/campaign/StageAttribute.h"
#include "framework/Condition.h"

namespace Corvane {

ENUMERATION(StageAttributeRules, UseGlobal, UseLocal)

/// When the hard difficulty may be played, and with which attributes.
struct EpicDifficultyRule {
    DESCRIBED(EpicDifficultyRule)
    FIELD(bool, IsFirstStage) = false;
    FIELD(StageSettingId, OpensAfter); // of the first stage: what must be won at the normal difficulty, too
    FIELD(bool, MustBeFullyCleared) = false; // completed, not only cleared, at the normal difficulty
    FIELD(BasicAttributeProviderSetting, AttributeProviderSetting);
};

/// One playable stage.
class StageSetting : public SettingObject {
    DESCRIBED(StageSetting, SettingObject)
public:
    FIELD(bool, IsUnlockedByDefault) = false;
    FIELD(int, EnergyCost) = 5;
    FIELD(LocalizedTermId, LocationName);
    FIELD(eng::AssetAddress, ArenaTemplate);
    FIELD(bool, OverrideWall) = false;
    FIELD(eng::AssetAddress, WallAsset);
    FIELD(bool, LoadCastle) = true;
    FIELD(std::vector<eng::AssetAddress>, AdditionalArenaArtTemplates);
    FIELD(std::vector<eng::AssetAddress>, EnemySpawnPointTemplates);
    FIELD(bool, m_SendStartAnalytics) = false; // once, while the stage isn't cleared yet
    FIELD(int, StepNumberStart) = 0;
    FIELD(std::string, StepNameStart) = "Tutorial";
    FIELD(bool, m_SendEndAnalytics) = false; // with the first victory
    FIELD(int, StepNumberEnd) = 0;
    FIELD(std::string, StepNameEnd) = "Tutorial";
    FIELD(RollTableSettingId, Drops);
    FIELD(RollTableSettingId, DropsEpic);
    FIELD(ChestSettingId, ClearRewards); // chests for the first to the fourth goal
    FIELD(ChestSettingId, ClearRewardsHalf);
    FIELD(ChestSettingId, ClearRewardsFull);
    FIELD(ChestSettingId, ClearRewardsEpic);
    FIELD(eng::Int4, TrapsArea) { 0 };
    FIELD(SpawnSettingId, SpawnPreset); // its waves
    FIELD(float, ExclusiveCardChanceMultiplier) = 1;
    FIELD(RollRulesSetting, RollBonusSetup); // after which kills cards come
    FIELD(std::shared_ptr<Condition>, m_Condition); // none: never the other rules
    FIELD(RollRulesSetting, ConditionalRollBonusSetup); // while the condition holds
    FIELD(StageAttributeRules, AttributeRules) = StageAttributeRules::UseGlobal;
    FIELD(BasicAttributeProviderSetting, AttributeProviderSetting);
    FIELD(Corvane::EpicDifficultyRule, EpicDifficultyRule);
    FIELD(std::vector<EnemySettingId>, NewEnemyIntros); // whom players are told of before they meet them

    /// Every kind that can appear, with those that the others bring or throw (one step deep).
    std::vector<EnemySettingId> GetUniqueEnemies() const;
    std::vector<EnemySettingId> GetUniqueEnemiesForUI() const; // without those hidden from players
    std::vector<RollRules> GetBonusAbilityRollRules(IContext& context) const;
    bool IsBossStage() const;
    /// How an attribute of the stage's enemies reads: "+250%".
    static std::string GetAttributePowerText(
        const ItemAttributes& attributes, const AttributeSettingId& attribute);
};

class StageSettingCollection final : public SettingsCollection<StageSetting> {
    DESCRIBED(StageSettingCollection, SettingsCollection<StageSetting>)
};

} // namespace Corvane
