#pragma once

#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "cards/EquipmentSetting.h"

namespace Corvane {

ENUMERATION(AttributeGroupType, MainGroup, UnitGroup, UnitAttackGroup)

/// What a gem does at one rarity.
struct GemRarityInfo {
    DESCRIBED(GemRarityInfo)
    FIELD(RaritySettingId, RId);
    FIELD(bool, EFR) = true; // enabled for rewards: listed among the gem's rarities
    FIELD(bool, AllEquipSlots) = true;
    FIELD(std::vector<EquipmentSlotType>, AvailableSlots); // unless it fits all
    FIELD(LocalizedTermId, m_GemDescription); // {0}: its first attribute; without one it lists them
    FIELD(AttributeGroupType, m_GroupType) = AttributeGroupType::UnitGroup; // what it strengthens
    FIELD(UnitSettingId, UnitId); // of both unit groups
    FIELD(Corvane::AttributeGroupId, AttributeGroupId); // of the main group
    FIELD(AttackActionSettingId, m_AttackActionId); // of the attack group
    FIELD(ItemAttributes, ItemAttributeData);

    bool IsUnitGroup() const { return m_GroupType != AttributeGroupType::MainGroup; }
    eng::AssetAddress GetIcon() const; // of whom, or else of what it strengthens
    std::string GetNumber() const; // "+20%": that of its first attribute
    const eng::Guid& GetAttrGroupId() const; // whom its attributes reach
    const eng::Guid& GetOwnerGuid() const; // the same, but the unit for one of its attacks
    /// `pattern` comes before its own.
    std::string GetFullDescription(const LocalizedTermId& pattern) const;
};

/// A stone for the sockets of gear.
class GemSetting final : public ItemSettings,
                         public IItemDescription,
                         public IItemAvailable,
                         public IRarityItemSetting {
    DESCRIBED(GemSetting, ItemSettings)
public:
    FIELD(LocalizedTermId, m_Description);
    FIELD(eng::AssetAddress, GemTypeIcon);
    FIELD(bool, m_EnabledForRoll) = true;
    FIELD(int, m_UnlocksAfter) = 1; // the player's level from which it may be won
    FIELD(LocalizedTermId, m_GemDescription); // for all rarities; may be none
    FIELD(std::vector<GemRarityInfo>, m_RI);
    FIELD(int, m_SortingIndex) = 0;

    int Category() const override { return ItemCategory::Gem; }
    bool IsStackable() const override { return false; }
    std::string GetDescription() const override { return m_Description.GetTranslation(); }
    bool SavedByRarity() const override { return true; }
    bool RemoveBasedOnRarity() const override { return true; }
    std::vector<RaritySettingId> GetSupportedRarities() const override;
    void OnStart() override; // throws when one rarity stands twice; logs those that help somebody else

    /// For an unknown rarity the first one, with an error in the log.
    const GemRarityInfo& GetRarityInfo(const RaritySettingId& rarity) const;
    std::string GetFullDescription(const RaritySettingId& rarity) const
    {
        return GetRarityInfo(rarity).GetFullDescription(m_GemDescription);
    }
    bool IsItemAvailable(int userLevel) const override
    {
        return m_EnabledForRoll && userLevel >= m_UnlocksAfter;
    }
};

struct SlotTypeIconSetup {
    DESCRIBED(SlotTypeIconSetup)
    FIELD(EquipmentSlotType, SlotType) = EquipmentSlotType::Head;
    FIELD(eng::AssetAddress, Icon);
};

class GemSettingCollection final : public SettingsCollection<GemSetting>, public IGroupCollectionIcon {
    DESCRIBED(GemSettingCollection, SettingsCollection<GemSetting>)
public:
    FIELD(std::vector<SlotTypeIconSetup>, SlotIcons);
    FIELD(LocalizedTermId, TooltipText);
    FIELD(LocalizedTermId, GemNameTemplate);
    FIELD(eng::AssetAddress, Icon);
    FIELD(RaritySettingId, Rarity);

    const eng::AssetAddress& GetIcon() const override { return Icon; }
    RaritySettingId GetRarity() const override { return Rarity; }
    std::string GetTooltip() const override { return TooltipText.GetTranslation(); }

    eng::AssetAddress GetSlotIcon(EquipmentSlotType slot) const // empty for a slot without one
    {
        for (const SlotTypeIconSetup& setup : SlotIcons)
            if (setup.SlotType == slot)
                return setup.Icon;
        return {};
    }
};

} // namespace Corvane
