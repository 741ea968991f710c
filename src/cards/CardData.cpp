/*
 * Finds and stores the tiers of bonus cards in a vector that gains an entry when an ability's tier
 * is first set; a missing one reads as tier 0.
 */
#include "cards/CardData.h"

#include <algorithm>

namespace Corvane {

int CardData::GetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability) const
{
    const auto known = std::find_if(m_BonusAbilityUpgrades.begin(), m_BonusAbilityUpgrades.end(),
        [&](const BonusAbilityUpgradeData& upgrade) { return upgrade.m_AbilityId == ability; });
    return known == m_BonusAbilityUpgrades.end() ? 0 : known->m_Tier;
}

void CardData::SetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability, int tier)
{
    auto known = std::find_if(m_BonusAbilityUpgrades.begin(), m_BonusAbilityUpgrades.end(),
        [&](const BonusAbilityUpgradeData& upgrade) { return upgrade.m_AbilityId == ability; });
    if (known == m_BonusAbilityUpgrades.end()) {
        // Growing the vector may invalidate the iterator, so it's taken anew from emplace.
        known = m_BonusAbilityUpgrades.emplace(known);
        known->m_AbilityId = ability;
    }
    known->m_Tier = tier;
    MarkAsDirty();
}

} // namespace Corvane
