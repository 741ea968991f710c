#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "engine/objects/Callback.h"
#include "framework/UsesContext.h"

namespace Corvane {

/// Raises the bonus cards of a unit for good: each tier makes the card better in all later battles.
class CardUpgradeService final : public UsesContext {
public:
    /// Those of a unit that can rise: the open ones first, then by the level that opens them.
    std::vector<SettingsID<BonusAbilityAttributes>> GetCards(const UnitSettingId& unit) const;
    int GetTier(const BonusAbilityAttributes& card) const; // bought so far
    bool IsUnlocked(const BonusAbilitySetting& card) const; // its unit, if any, has the level that it needs
    static int GetRequiredLevel(const BonusAbilitySetting& card); // of its unit, from 1
    static int GetGateLevel(const BonusAbilitySetting& card); // the same; 0 for cards that ask for none

    /// Of the next tier. None at the last one, and for a card that nothing pays for.
    ItemList GetPrice(const BonusAbilityAttributes& card) const;
    /// What the next tier raises: "+39% → +47%", or "In battle: +7% → +9%" where other bonuses leave less of
    /// what the card says. Empty at the last tier.
    std::string DescribeNextTier(const BonusAbilityAttributes& card) const;
    /// Whether any card can still rise for that dust, its shards or orbs; true for all other things.
    bool IsOfUse(const ItemSettingsID& currency) const;
    bool CanUpgrade(const BonusAbilityAttributes& card) const;
    bool Upgrade(const BonusAbilityAttributes& card); // false: it can't be, and nothing has changed
    eng::Notice<> Changed; // a card is better now
};

} // namespace Corvane
