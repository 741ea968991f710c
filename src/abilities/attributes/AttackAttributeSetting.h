/*
 * Declares the two kinds of attributes that change a resource, one that takes and one that gives.
 * `CalculateDamage` tells how much, while `GetEffectMultiplier` tells the direction with -1 or 1,
 * so the direction isn't in the sign of the calculated amount.
 */
#pragma once

#include "abilities/attributes/AttributeSettings.h"

namespace Corvane {

/// Takes from a resource.
class AttackAttributeSetting final : public ResourceAttributeSettings {
    DESCRIBED(AttackAttributeSetting, ResourceAttributeSettings)
public:
    FIELD(AttributeList, Defense);
    FIELD(AttributeSettingId, CriticalMultiplier);
    FIELD(AttributeSettingId, CriticalChance);
    FIELD(float, DamageDispersion) = 0; // share of the damage by which it may be more or less
    // Counts for every level, the first included: 5 per level on a base of 100 is 105 at level 1
    // and 110 at level 2.
    FIELD(float, DamagePerLevel) = 0;

    const AttributeList& GetDefenseAttributes() const override { return Defense; }
    double CalculateDamage(double baseDamage, int userLevel, double targetResourceMaxValue) const override;
    // Damage that was reduced below nothing ends at 0, so it can't turn into a gain for the
    // target.
    double ClampMinDamage(double finalDamage) const override { return std::max(finalDamage, 0.0); }
    int GetEffectMultiplier() const override { return -1; }
    const AttributeSettings* GetCriticalMultiplier() const override;
    const AttributeSettings* GetCriticalChance() const override;

    std::string FormatData(double value, int userLevel, const Format& format) const override; // "108-132"
    std::string GetDescription(double value, int userLevel) const override;
    std::string GetLongDescription(double value, int userLevel) const override;

private:
    double GetBaseLevelDamage(double baseDamage, int userLevel) const
    {
        return static_cast<double>(DamagePerLevel * static_cast<float>(userLevel)) + baseDamage;
    }
    // The distance to either side, not the whole width. It is taken from the damage after the
    // level was added, so it grows with the level too.
    float Spread(double damage) const
    {
        return static_cast<float>(damage * static_cast<double>(DamageDispersion));
    }
};

/// Gives to a resource, by default as a share of what it can hold.
class GiveAttributeSettings final : public ResourceAttributeSettings {
    DESCRIBED(GiveAttributeSettings, ResourceAttributeSettings)
public:
    // If true, a value of 0.25 gives 100 to a target that can hold 400. If false, the value is the
    // amount itself.
    FIELD(bool, PMax) = true;

    // The member belongs to a base class, so it can't be in the initialiser list and is set in the
    // body.
    GiveAttributeSettings() { Target = AttackTarget::Self; }

    double CalculateDamage(double baseDamage, int, double targetResourceMaxValue) const override
    {
        return (PMax ? targetResourceMaxValue : 1) * baseDamage;
    }
    int GetEffectMultiplier() const override { return 1; }
    std::string FormatData(double value, int userLevel, const Format& format) const override;
};

} // namespace Corvane
