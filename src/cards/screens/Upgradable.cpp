#include "cards/screens/Upgradable.h"

#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "settings/attacks/AttackActionSetting.h"

namespace Corvane {

namespace {

Upgradable::Effect Describe(const AttributeSettings& attribute, double now, double next)
{
    const auto write = [&](double value) { return attribute.FormatData(value, 1, {.OnlyValue = true}); };
    return {write(now), write(next), attribute.Description.GetTranslation()};
}

/// What an item looks like.
class ItemUpgrade : public Upgradable {
public:
    std::string Name() const override { return Item()->GetItemName(); }
    const eng::AssetAddress& Icon() const override { return Item()->MainIcon; }
    RaritySettingId Rarity() const override { return Item()->ItemRarity; }

private:
    virtual const ItemSettings* Item() const = 0;
};

class GearUpgrade final : public ItemUpgrade {
public:
    GearUpgrade(CharacterInventoryService& gear, EquipmentSlotType slot)
        : m_Gear(gear)
        , m_Slot(slot)
    {
    }

    bool Exists() const override { return Item(); }
    std::vector<eng::AssetAddress> Sockets() const override
    {
        std::vector<eng::AssetAddress> icons;
        for (const int uid : m_Gear.GetEquippedGems(m_Slot)) {
            const GemInventoryItem* gem = m_Gear.GetGem(uid);
            icons.push_back(gem ? gem->GetSettings()->ItemIcon() : eng::AssetAddress());
        }
        return icons;
    }
    int Level() const override { return m_Gear.GetEquipmentLevel(m_Slot); }
    ItemList Price() const override { return m_Gear.GetEquipUpgradeCost(m_Slot); }
    bool Upgrade() override { return m_Gear.TryToUpgrade(m_Slot); }

    Effect GetEffect() const override
    {
        const EquipmentSetting* item = Item();
        if (!item || item->ItemAttributeData.empty())
            return {};
        const ItemAttribute& first = item->ItemAttributeData.front();
        const AttributeSettings& attribute = *first.Sid.operator->();
        return Describe(attribute, attribute.GeneratePower(Level(), first.V),
            attribute.GeneratePower(Level() + 1, first.V));
    }

private:
    const EquipmentSetting* Item() const override
    {
        const EquipmentInventoryItem* item = m_Gear.GetEquipment(m_Slot);
        return item ? item->GetSettings<EquipmentSetting>() : nullptr;
    }

    CharacterInventoryService& m_Gear;
    const EquipmentSlotType m_Slot;
};

class CardUpgrade final : public ItemUpgrade {
public:
    CardUpgrade(CardService& cards, int itemUid)
        : m_Cards(cards)
        , m_ItemUid(itemUid)
    {
    }

    int Level() const override { return Card().GetLevel(); }
    ItemList Price() const override
    {
        return Item()->ReachedMaxLevel(Level()) ? ItemList() : m_Cards.GetPrice(m_ItemUid);
    }
    bool Upgrade() override { return !Price().empty() && m_Cards.LevelUp(m_ItemUid); }
    bool CanEquip() const override { return Item()->CanEquip() && m_Cards.GetEquipped() != m_ItemUid; }
    void Equip() override { m_Cards.Equip(m_ItemUid); }

    Effect GetEffect() const override
    {
        for (const AttributeUpgrade& upgrade : Item()->AttrUpgrades.m_Upgrades)
            if (upgrade.Visible && upgrade.AttrId.IsValid()) {
                const double base = BaseValue(upgrade.AttrId);
                return Describe(*upgrade.AttrId.operator->(), upgrade.Apply(Level(), base),
                    upgrade.Apply(Level() + 1, base));
            }
        return {};
    }

private:
    const BaseUnitSetting* Item() const override { return Card().GetSettings<BaseUnitSetting>(); }
    const UnitInventoryItem& Card() const { return *m_Cards.GetCard(m_ItemUid); }

    /// Of the attack, or of the unit itself.
    double BaseValue(const AttributeSettingId& id) const
    {
        if (Item()->AttackActionId.IsValid())
            for (const ItemAttribute& attribute : Item()->AttackActionId->m_Attributes)
                if (attribute.Sid == id)
                    return attribute.V;
        for (const ItemAttribute& attribute : Item()->AttributeData.Attributes)
            if (attribute.Sid == id)
                return attribute.V;
        return 0;
    }

    CardService& m_Cards;
    const int m_ItemUid;
};

class WallUpgrade final : public Upgradable {
public:
    explicit WallUpgrade(WallSkinService& wall)
        : m_Wall(wall)
    {
    }

    std::string Name() const override { return Skin().m_WallName.GetTranslation(); }
    const eng::AssetAddress& Icon() const override { return Skin().m_WallIcon; }
    RaritySettingId Rarity() const override { return {}; }
    int Level() const override { return m_Wall.GetWallLevel(); }
    ItemList Price() const override { return m_Wall.MaxLevelReached() ? ItemList() : m_Wall.GetLevelPrice(); }
    bool Upgrade() override { return m_Wall.CanUpgradeWall() && m_Wall.UpgradeWall(); }

    Effect GetEffect() const override
    {
        const ItemAttribute now = Skin().GetHealthAttribute(Level());
        if (!now.Sid.IsValid())
            return {};
        double base = 0;
        for (const ItemAttribute& attribute : Skin().AttributeData.Attributes)
            if (attribute.Sid == now.Sid)
                base += attribute.V;
        return Describe(*now.Sid.operator->(), base + now.V, base + Skin().GetHealthAttribute(Level() + 1).V);
    }

private:
    const WallSkinSetting& Skin() const { return *m_Wall.GetEquipped().operator->(); }

    WallSkinService& m_Wall;
};

} // namespace

std::unique_ptr<Upgradable> MakeUpgradable(CharacterInventoryService& gear, EquipmentSlotType slot)
{
    return std::make_unique<GearUpgrade>(gear, slot);
}

std::unique_ptr<Upgradable> MakeUpgradable(CardService& cards, int itemUid)
{
    return std::make_unique<CardUpgrade>(cards, itemUid);
}

std::unique_ptr<Upgradable> MakeUpgradable(WallSkinService& wall)
{
    return std::make_unique<WallUpgrade>(wall);
}

} // namespace Corvane
