#pragma once

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"

namespace Corvane {

class CardData;
class CardUpgradeSettings;
class ICardService;
class IInventoryController;

/// Raises the bonus cards of a unit for good: each tier makes the card better in all later battles.
class CardUpgradeService final : public IInitializeWithContext, public IStarteableWithContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    /// Those of a unit that make it better: the open ones first, then by the level that opens them.
    std::vector<SettingsID<BonusAbilityAttributes>> GetCards(const UnitSettingId& unit) const;
    int GetTier(const BonusAbilityAttributes& card) const; // bought so far
    bool IsUnlocked(const BonusAbilitySetting& card) const; // its unit, if any, has the level that it needs
    static int GetRequiredLevel(const BonusAbilitySetting& card); // of its unit, from 1
    static int GetGateLevel(const BonusAbilitySetting& card); // the same; 0 for cards that ask for none

    /// Of the next tier. None at the last one, and for a card that nothing pays for.
    ItemList GetPrice(const BonusAbilityAttributes& card) const;
    bool CanUpgrade(const BonusAbilityAttributes& card) const;
    bool Upgrade(const BonusAbilityAttributes& card); // false: it can't be, and nothing has changed
    eng::Notice<> Changed; // a card is better now

private:
    IContext* m_Context = nullptr;
    const ICardService* m_CardService = nullptr;
    IInventoryController* m_InventoryController = nullptr;
    const CardUpgradeSettings* m_Settings = nullptr;
    const BonusAbilitySettingCollection* m_AllCards = nullptr;
    CardData* m_CardData = nullptr;
};

} // namespace Corvane
