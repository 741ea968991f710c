#pragma once

#include "abilities/AbilityIds.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// The tier to which the player has raised a bonus card.
struct BonusAbilityUpgradeData {
    DESCRIBED(BonusAbilityUpgradeData)
    FIELD(BonusAbilitySettingId, m_AbilityId);
    FIELD(int, m_Tier) = 0;
};

/// Saved games hold it as a vector.
struct EquippedCards {
    DESCRIBED(EquippedCards)
    FIELD(int, Weapon, eng::storedAs("x")) = -1; // that a new player starts with
};

class CardData final : public DataModule {
    DESCRIBED(CardData, DataModule)
    FIELD(EquippedCards, m_Equipped, eng::storedAs("CardEquipSlots"));
    FIELD(std::vector<BonusAbilityUpgradeData>, m_BonusAbilityUpgrades);

public:
    SavedSlot Slot() const override { return {"CardUnit", 1}; }

    int GetEquippedCard() const { return m_Equipped.Weapon; } // its item's id, or -1
    void SetEquipCard(int itemUid)
    {
        m_Equipped.Weapon = itemUid;
        MarkAsDirty();
    }
    int GetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability) const; // 0 for one never raised
    void SetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability, int tier);
};

} // namespace Corvane
