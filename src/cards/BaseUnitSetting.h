#pragma once

#include "abilities/attributes/AttributeUpgrades.h"
#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/ItemSettings.h"

namespace Corvane {

ENUMERATION(UnitCardType, None = 0, Hero = 1, Weapon = 2, LongRange = 4, Melee = 8, Trap = 16)

/// What one step of an upgrade costs.
struct UpgradePriceData {
    DESCRIBED(UpgradePriceData)
    FIELD(int, PuzzleRequired) = 0; // pieces of the card
    FIELD(ItemList, TotalCost);
};

/// What a unit gains at a level.
struct Talent {
    DESCRIBED(Talent)
    FIELD(int, UnlockLevel) = 1;
    FIELD(eng::AssetAddress, Icon);
    FIELD(LocalizedTermId, Description); // without one it lists the attributes
    FIELD(std::string, AttributeLabelOverride);
    FIELD(ItemAttributes, Attributes); // what it adds

    bool IsActive(int unitLevel) const { return unitLevel >= UnlockLevel; }
    std::string GetDescription() const;
};

/// A card that puts a hero, a weapon or a trap into the battle.
class BaseUnitSetting : public ItemSettings, public IItemDescription {
    DESCRIBED(BaseUnitSetting, ItemSettings)
public:
    FIELD(std::string, m_AnalyticsName); // in statistics: each has its own
    FIELD(LocalizedTermId, ItemTypeText);
    FIELD(bool, m_ItemEnabledLibrary) = true;
    FIELD(bool, m_CanBeUnlocked) = false; // otherwise it's only announced, with its m_LockedText
    FIELD(int, LibraryIndex) = 0; // its place among the others
    FIELD(eng::AssetAddress, m_UpgradeIcon); // the large one on its page
    FIELD(eng::AssetAddress, m_SlotIcon); // on its card
    FIELD(ElementSettingId, m_CombatType); // whom it fights best: see General/IconSettings/Combat Type
    FIELD(ElementSettingId, m_ElementType);
    FIELD(LocalizedTermId, m_Description);
    FIELD(LocalizedTermId, m_LockedText); // {0}: the level that unlocks it
    FIELD(int, m_UnlockLevel) = 1; // that the player needs
    FIELD(LocalizedTermId, m_ToolTipText); // what it does, on its page
    FIELD(UnitCardType, m_CardType) = UnitCardType::None;
    FIELD(eng::AssetAddress, VisualTemplate);
    FIELD(eng::Int4, SpawningBoundary) { 0 }; // where a trap may stand
    FIELD(bool, SpawnSpaceAround) = false;
    FIELD(AttackActionSettingId, AttackActionId);
    FIELD(AttackActionSettingId, SecondaryAttackId);
    FIELD(ElementSettingId, ActivateByElement); // whose hit lights an oil trap
    FIELD(AudioActionSettingsId, SpawnSound);
    FIELD(ParticleSettingId, BonusChangedParticle);
    FIELD(int, RangeAutoShowCount) = 3;
    FIELD(std::vector<UpgradePriceData>, m_UpgradePriceData); // the first is for level 1
    FIELD(int, CacheAllocationCount) = 1;
    FIELD(AttributeAgentSetting, AttributeData);
    FIELD(AttributeUpgradeOverride, AttrUpgrades);
    FIELD(std::vector<Talent>, Talents);

    int Category() const override { return ItemCategory::Unit; }
    bool IsStackable() const override { return true; }
    std::string GetDescription() const override { return m_ToolTipText.GetTranslation(); }

    bool CanEquip() const { return m_CardType == UnitCardType::Weapon; }
    const eng::AssetAddress& GetSprite() const { return MainIcon.isEmpty() ? m_SlotIcon : MainIcon; }
    /// Of the step from that level to the next; the last one goes on. None for a unit without steps.
    const UpgradePriceData* GetPriceData(int level) const;
    bool ReachedMaxLevel(int level) const // another version may have led it beyond
    {
        return !m_UpgradePriceData.empty() && level >= static_cast<int>(m_UpgradePriceData.size());
    }
};

class UnitsSettingCollection final : public SettingsCollection<BaseUnitSetting>, public IGroupCollectionIcon {
    DESCRIBED(UnitsSettingCollection, SettingsCollection<BaseUnitSetting>)
public:
    FIELD(LocalizedTermId, TooltipText);
    FIELD(UnitSettingId, m_DefaultWeaponId);
    FIELD(eng::AssetAddress, Icon);
    FIELD(RaritySettingId, Rarity);

    const eng::AssetAddress& GetIcon() const override { return Icon; }
    RaritySettingId GetRarity() const override { return Rarity; }
    std::string GetTooltip() const override { return TooltipText.GetTranslation(); }
};

} // namespace Corvane
