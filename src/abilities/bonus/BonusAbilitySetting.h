#pragma once

#include "cards/BaseUnitSetting.h"
#include "cards/CardIds.h"
#include "engine/tasks/Task.h"
#include "framework/Condition.h"
#include "inventory/ItemSettings.h"

namespace Corvane {

ENUMERATION(BonusAbilitySettingType, SpawnUnit, AbilityAttribute, AttackItem)

/// A card that the player may take during a run; what it does is up to its kind, and ends with the run.
class BonusAbilitySetting : public ItemSettings, public IItemDescription {
    DESCRIBED(BonusAbilitySetting, ItemSettings)
public:
    FIELD(bool, ItemEnabled) = true; // otherwise it's never offered
    /// Its effect; {0}, {1} ... are its attributes' values, then the same without their signs. For cards
    /// without any {0} is its unit. None: the full text.
    FIELD(LocalizedTermId, m_Description);
    // Whose card it is, and what that is: "Archer", "Hero". None: its unit says it.
    FIELD(eng::AssetAddress, m_OwnerIcon);
    FIELD(LocalizedTermId, m_Title);
    FIELD(LocalizedTermId, m_Subtitle);
    FIELD(std::shared_ptr<Condition>, ActivationCondition); // offered only while it holds
    FIELD(float, RollWeight) = 1;
    FIELD(int, AvailableCount) = 1; // how often one run may take it
    FIELD(bool, IsExclusive) = false; // rare, and only ever the last of an offer
    FIELD(bool, IsElite) = false; // offered only at every few upgrades of its unit

    int Category() const override { return ItemCategory::BonusAbility; }
    bool IsStackable() const override { return false; }
    std::string GetDescription() const override { return GetEffectText(0); }

    virtual BonusAbilitySettingType GetSettingType() const = 0;
    virtual UnitSettingId GetUnit() const { return {}; } // whom it brings or makes better; may be none
    virtual int GetMaxUpgradeTier() const { return 0; }
    /// Done when its effect holds. Throws when it can't.
    virtual eng::Task<> UseAbility(IContext& context) const = 0;

    /// What the card does, in a few words. Values that count stand in <b>.
    std::string GetEffectText(int upgradeTier) const;
    std::string GetEffectText(const ItemAttributes& shown) const; // with other values than its own
    std::string GetDetailsDescription(int upgradeTier) const; // in full: all its values
    int GetUpgradeTier(const IContext& context) const; // to which the player has raised it
    std::string GetCardDisplayName(int upgradeTier) const; // at tier 2 "Split Bolt III"
    int GetCardTier() const; // how far its unit must have come to get it, from 1
    const eng::AssetAddress& GetOwnerIcon() const;
    std::string GetBonusTitle() const;
    std::string GetBonusSubtitle() const;
    ElementSettingId GetElement() const; // of its unit; may be none
    bool UsesHeroSlot() const; // it brings a hero, who needs a place on the wall
    bool UsesCardLevelProgression() const; // its unit is a hero or a weapon, and rises by levels
    /// A line of its details: one of its values, perhaps with another number. Empty for switches.
    virtual std::string GetValueText(const ItemAttribute& value, int upgradeTier) const;
    virtual const char* GetValueSeparator() const { return "\n"; } // between these lines
    /// Whose values its texts tell.
    virtual ItemAttributes GetShownAttributes(int upgradeTier) const
    {
        static_cast<void>(upgradeTier);
        return {};
    }
};

class BonusAbilitySettingCollection final : public SettingsCollection<BonusAbilitySetting> {
    DESCRIBED(BonusAbilitySettingCollection, SettingsCollection<BonusAbilitySetting>)
};

/// Cards in the order in which they are shown or were taken.
using BonusAbilities = std::vector<BonusAbilitySettingId>;

} // namespace Corvane
