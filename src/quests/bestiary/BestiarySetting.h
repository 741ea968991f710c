#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "settings/enemies/BaseEnemySetting.h"

namespace Corvane {

struct BestiaryTierReward {
    DESCRIBED(BestiaryTierReward)
    FIELD(int, Goal) = 0; // kills since the tier before it was rewarded
    FIELD(ItemList, Rewards);
};
using BestiaryTiers = std::vector<BestiaryTierReward>;

struct EnemyTierReward {
    DESCRIBED(EnemyTierReward)
    FIELD(EnemySettingId, EnemyId);
    FIELD(BestiaryTiers, Tiers);
};

struct EnemyClassReward {
    DESCRIBED(EnemyClassReward)
    FIELD(EnemyBestiaryClass, EnemyClass) = EnemyBestiaryClass::Basic;
    FIELD(BestiaryTiers, Tiers);
};

/// What it earns to defeat the same kind of enemy again and again.
class BestiarySetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(BestiarySetting, SettingObject)
public:
    FIELD(ScenerySettingId, m_RewardScenery);
    FIELD(BestiaryTiers, m_DTR); // for kinds and classes without their own
    FIELD(std::vector<EnemyClassReward>, m_ECTR);
    FIELD(std::vector<EnemyTierReward>, m_ETR); // an empty ladder counts, too

    const BestiaryTiers& GetTiers(const EnemySettingId& enemy) const
    {
        const auto ofKind = std::ranges::find(m_ETR, enemy, &EnemyTierReward::EnemyId);
        if (ofKind != m_ETR.end())
            return ofKind->Tiers;
        const auto ofClass = std::ranges::find(m_ECTR, enemy->BestiaryClass, &EnemyClassReward::EnemyClass);
        return ofClass != m_ECTR.end() ? ofClass->Tiers : m_DTR;
    }
    /// None past the last one.
    const BestiaryTierReward* GetTier(const EnemySettingId& enemy, int index) const
    {
        const BestiaryTiers& tiers = GetTiers(enemy);
        return static_cast<size_t>(index) < tiers.size() ? &tiers[static_cast<size_t>(index)] : nullptr;
    }
};

} // namespace Corvane
