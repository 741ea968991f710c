#pragma once

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "inventory/RewardLadder.h"
#include "ui/UiIds.h"

namespace Corvane {

struct EnemyTierReward {
    DESCRIBED(EnemyTierReward)
    FIELD(EnemySettingId, EnemyId);
    FIELD(RewardSteps, Tiers);
};

struct EnemyClassReward {
    DESCRIBED(EnemyClassReward)
    FIELD(EnemyBestiaryClass, EnemyClass) = EnemyBestiaryClass::Basic;
    FIELD(RewardSteps, Tiers);
};

/// What it earns to defeat the same kind of enemy again and again.
class BestiarySetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(BestiarySetting, SettingObject)
public:
    FIELD(RewardSteps, m_DTR); // for kinds and classes without their own
    FIELD(std::vector<EnemyClassReward>, m_ECTR);
    FIELD(std::vector<EnemyTierReward>, m_ETR); // an empty ladder counts, too

    RewardLadder GetLadder(const EnemySettingId& enemy) const
    {
        const auto ofKind = std::ranges::find(m_ETR, enemy, &EnemyTierReward::EnemyId);
        if (ofKind != m_ETR.end())
            return {ofKind->Tiers};
        const auto ofClass = std::ranges::find(m_ECTR, enemy->BestiaryClass, &EnemyClassReward::EnemyClass);
        return {ofClass != m_ECTR.end() ? ofClass->Tiers : m_DTR};
    }
};

} // namespace Corvane
