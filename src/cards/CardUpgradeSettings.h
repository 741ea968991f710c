#pragma once

#include "abilities/AbilityIds.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

#include <algorithm>

namespace Corvane {

/// The three grades of what pays for better cards: dust, shards, orbs.
ENUMERATION(CardUpgradeCurrencyTier, Tier1 = 1, Tier2 = 2, Tier3 = 3)

/// What one tier of a card costs.
struct CardUpgradeCost {
    DESCRIBED(CardUpgradeCost)
    FIELD(CardUpgradeCurrencyTier, Tier) = CardUpgradeCurrencyTier::Tier1;
    FIELD(bool, OverrideAmount) = false; // instead of that of all cards
    FIELD(int, Amount) = 500;
};

struct CardUpgradeCurrencies {
    DESCRIBED(CardUpgradeCurrencies)
    FIELD(ItemSettingsID, Tier1);
    FIELD(ItemSettingsID, Tier2);
    FIELD(ItemSettingsID, Tier3);

    const ItemSettingsID& GetCurrency(CardUpgradeCurrencyTier tier) const
    {
        return tier == CardUpgradeCurrencyTier::Tier1 ? Tier1
            : tier == CardUpgradeCurrencyTier::Tier2  ? Tier2
                                                      : Tier3;
    }
};

struct CardUpgradeElementCurrencies {
    DESCRIBED(CardUpgradeElementCurrencies)
    FIELD(ElementSettingId, Element);
    FIELD(CardUpgradeCurrencies, Currencies);
};

class CardUpgradeSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(CardUpgradeSettings, SettingObject)
public:
    FIELD(int, Tier1Amount) = 500;
    FIELD(int, Tier2Amount) = 500;
    FIELD(int, Tier3Amount) = 500;
    FIELD(CardUpgradeCurrencies, Universal); // makes up for what the element's own one lacks
    FIELD(std::vector<CardUpgradeElementCurrencies>, Elements);

    const CardUpgradeCurrencies* GetElementCurrencies(const ElementSettingId& element) const // may be none
    {
        const auto found = std::ranges::find(Elements, element, &CardUpgradeElementCurrencies::Element);
        return found == Elements.end() ? nullptr : &found->Currencies;
    }
    int GetAmount(const CardUpgradeCost& cost) const
    {
        return cost.OverrideAmount                        ? cost.Amount
            : cost.Tier == CardUpgradeCurrencyTier::Tier1 ? Tier1Amount
            : cost.Tier == CardUpgradeCurrencyTier::Tier2 ? Tier2Amount
                                                          : Tier3Amount;
    }
};

/// How many of one grade become one of the next, and what that costs beside them.
struct ElementFusionRecipe {
    DESCRIBED(ElementFusionRecipe)
    FIELD(int, InputAmount) = 10;
    FIELD(ItemSettingsID, PaymentCurrency);
    FIELD(int, PaymentAmount) = 100; // 0: nothing
};

class ElementFusionSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(ElementFusionSettings, SettingObject)
public:
    FIELD(ElementFusionRecipe, DustToShard);
    FIELD(ElementFusionRecipe, ShardToOrb);
};

} // namespace Corvane
