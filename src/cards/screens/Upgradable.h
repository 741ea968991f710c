#pragma once

#include "inventory/InventoryItemCreateData.h"
#include "settings/items/EquipmentSetting.h"

#include <memory>

namespace Corvane {

class CardService;
class CharacterInventoryService;
class WallSkinService;

/// A card, a piece of gear or the wall, for screens that raise them alike.
class Upgradable {
public:
    virtual ~Upgradable() = default;
    virtual bool Exists() const { return true; } // false: there is nothing in that slot yet
    virtual std::string Name() const = 0;
    virtual const eng::AssetAddress& Icon() const = 0;
    virtual RaritySettingId Rarity() const = 0;
    virtual std::vector<eng::AssetAddress> Sockets() const { return {}; } // the gems in them, or empty
    virtual int Level() const = 0;
    virtual ItemList Price() const = 0; // of the next level; empty at the highest one
    virtual bool Upgrade() = 0; // false: too little to pay with, and nothing has changed
    virtual bool CanEquip() const { return false; } // a weapon that another one could give way to
    virtual void Equip() { }

    /// What the next level does, as players read it: "8", "8.8", "metal damage".
    struct Effect {
        std::string Now, Next, Name;
    };
    virtual Effect GetEffect() const = 0;
};

std::unique_ptr<Upgradable> MakeUpgradable(CharacterInventoryService& gear, EquipmentSlotType slot);
std::unique_ptr<Upgradable> MakeUpgradable(CardService& cards, int itemUid);
std::unique_ptr<Upgradable> MakeUpgradable(WallSkinService& wall);

} // namespace Corvane
