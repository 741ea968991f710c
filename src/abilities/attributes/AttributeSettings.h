#pragma once

#include "abilities/AbilityIds.h"
#include "abilities/attributes/DesignMath.h"
#include "engine/assets/AssetRef.h"
#include "settings/GuidReference.h"
#include "settings/SettingObject.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

class AttributeSet;

ENUMERATION(AttributeCalculationType, Additive, Multiply)

/// How a value is written: as its kind does, or by a pattern with {0} for the number and {1} for its sign.
struct AttributeFormat {
    std::string_view Pattern{};
    bool OnlyValue = false; // without its sign
};

using AttributeList = std::vector<AttributeSettingId>;

/// A named number of the game: a combatant's health, an attack's damage, a chance, a bonus. Its class decides
/// what it does; where its value comes from is the business of agents, attack items and providers.
class AttributeSettings : public SettingObject {
    DESCRIBED(AttributeSettings, SettingObject)
public:
    FIELD(LocalizedTermId, Description);
    FIELD(LocalizedTermId, LongDescription);
    FIELD(eng::Colour, NormalColor);
    FIELD(eng::AssetAddress, MainIcon); // may be empty
    FIELD(int, SortOrder) = 1;
    FIELD(bool, m_CalculatePower) = false; // by the formula, instead of the value as it stands
    FIELD(MathEquationType, m_MathEquation) = MathEquationType::None;

    ~AttributeSettings() override;
    void Initialize() override;
    /// Its place in every AttributeSet: attributes count from 0 as they are loaded.
    size_t Index() const { return m_Index; }

    double GeneratePower(int level, double value) const
    {
        return m_CalculatePower ? DesignMath::GetBasePower(level, value, m_MathEquation) : value;
    }
    double GetDisplayPower(double value) const; // as players read it: at level 1, effects on a base of 1
    /// Attributes of the owner that add to this one, and those of the target that act against it.
    virtual const AttributeList& GetEffectAttributes() const;
    virtual const AttributeList& GetDefenseAttributes() const;
    /// How two bonuses on it combine.
    virtual AttributeCalculationType AttributeStackingType() const
    {
        return AttributeCalculationType::Additive;
    }

    // --- texts
    using Format = AttributeFormat;
    virtual eng::Colour GetColor(double value) const;
    virtual std::string FormatData(double value, int userLevel, const Format& format) const = 0;
    virtual std::string GetDescription(double value, int userLevel) const;
    virtual std::string GetLongDescription(double value, int userLevel) const;

protected:
    static std::string FormatNumber(double value, bool asPercentage, const Format& format);

private:
    static constexpr size_t NoIndex = SIZE_MAX;
    size_t m_Index = NoIndex;
};

/// A modifier of other attributes.
class EffectAttributeSettings : public AttributeSettings {
    DESCRIBED(EffectAttributeSettings, AttributeSettings)
public:
    FIELD(AttributeList, m_Effects);

    const AttributeList& GetEffectAttributes() const override { return m_Effects; }
    /// What it adds to the base value.
    virtual double ApplyEffect(double power, double baseValue) const = 0;
};

ENUMERATION(AttackTarget, Enemy, Self)

/// Changes a resource of a combatant: takes away or gives.
class ResourceAttributeSettings : public AttributeSettings {
    DESCRIBED(ResourceAttributeSettings, AttributeSettings)
public:
    FIELD(ResourceGroupId, TargetResource);
    FIELD(AttackTarget, Target) = AttackTarget::Enemy;
    FIELD(AttributeList, Effects);

    const AttributeList& GetEffectAttributes() const override { return Effects; }
    virtual double CalculateDamage(double baseDamage, int userLevel, double targetResourceMaxValue) const = 0;
    virtual double ClampMinDamage(double finalDamage) const { return finalDamage; }
    virtual int GetEffectMultiplier() const = 0; // -1 takes away, 1 gives
    virtual const AttributeSettings* GetCriticalMultiplier() const { return nullptr; }
    virtual const AttributeSettings* GetCriticalChance() const { return nullptr; }
};

} // namespace Corvane
