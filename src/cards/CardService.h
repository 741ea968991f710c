#pragma once

#include "cards/BaseUnitSetting.h"
#include "cards/ICardService.h"
#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

/// The library of cards: which the player has, how they are levelled, and which weapon is in hand. Cards are
/// items; their ids go in and out here.
class CardService final : public ICardService, public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;
    /// Each unit has a record, if only an empty one.
    static void AddMissingCards(IContext& context);

    int GetEquipped() const override;
    const UnitInventoryItem* GetCard(const UnitSettingId& unit) const override;
    bool IsUnlocked(const UnitSettingId& unit) const override;
    UnitSettingId GetBetterWeapon() const override;
    void UseUnlockToken(const UnitCardUnlockTokenSetting& token, int count) override;

    void Equip(int itemUid); // a weapon, in the selected set
    bool IsEquipped(int itemUid) const { return GetEquipped() == itemUid; }

    const UnitInventoryItem* GetCard(int itemUid) const; // none for what is no card
    UnitSettingId GetUnitSettingsID(int itemUid) const; // of a card
    bool IsUnlocked(int itemUid) const;

    enum class Unlocked { Any, Only, NotYet }; // the last: those that nobody can get so far
    /// The cards that the library shows and players can get, of one kind, in its order.
    std::vector<int> GetCompleteCardList(UnitCardType cardType, Unlocked which) const;

    /// What the next level costs, the card's own pieces first. Empty for a unit without levels.
    ItemList GetPrice(int itemUid) const;
    bool CanLevelUp(int itemUid) const override;
    bool CanLevelUpAnyCard(std::optional<UnitCardType> ofKind = {}) const;
    bool LevelUp(int itemUid); // false: too little to pay with, and nothing has changed

private:
    void OnCardChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    void TakeBackIfClosed(const InventoryItem& item, int pieces);
    UnitInventoryItem* Find(int itemUid) const;
    UnitInventoryItem& Require(const UnitSettingId& unit) const; // throws when there is none
    void LevelUpUnit_Debug(const std::string& order);
    void SetAllToZero_Debug(const std::string& order);
    std::vector<const UnitInventoryItem*> AllCards() const;
};

} // namespace Corvane
