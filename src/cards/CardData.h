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

class CardData final : public DataModule {
    DESCRIBED(CardData, DataModule)
    FIELD(eng::Int4, CardEquipSlots) { -1 }; // the first is the weapon that a new player starts with
    FIELD(std::vector<BonusAbilityUpgradeData>, m_BonusAbilityUpgrades);

public:
    SavedSlot Slot() const override { return {"CardUnit", 1}; }

    int GetEquippedCard() const { return CardEquipSlots.x; } // its item's id, or -1
    void SetEquipCard(int itemUid)
    {
        CardEquipSlots.x = itemUid;
        MarkAsDirty();
    }
    int GetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability) const; // 0 for one never raised
    void SetBonusAbilityUpgradeTier(const BonusAbilitySettingId& ability, int tier);
};

} // namespace Corvane
