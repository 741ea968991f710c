/*
 * Defines the modifiers by what ApplyEffect makes of a power: a flat amount, a part of the base
 * value or, for defences, either of these with a chosen sign. Each returns only the change, so
 * that callers can add up several effects on one base. Bonuses also choose how they stack across
 * groups, while defences keep the inherited Additive.
 */
#pragma once

#include "abilities/attributes/AttributeSettings.h"

namespace Corvane {

/// A bonus that its owner has. Several on one value add up, each on the same base.
class BonusAttributeSetting : public EffectAttributeSettings {
    DESCRIBED(BonusAttributeSetting, EffectAttributeSettings)
public:
    // Matters when several groups act: two groups of -50% bring 100 to 0 with Additive, but to 25
    // with Multiply.
    FIELD(AttributeCalculationType, m_StackingType) = AttributeCalculationType::Additive;

    AttributeCalculationType AttributeStackingType() const override { return m_StackingType; }
    std::string GetDescription(double value, int userLevel) const override;
    std::string GetLongDescription(double value, int userLevel) const override;
};

class BonusAdditiveAttributeSetting final : public BonusAttributeSetting {
    DESCRIBED(BonusAdditiveAttributeSetting, BonusAttributeSetting)
public:
    FIELD(bool, m_ShowPercentage) = false;

    // The base plays no part: a power of 15 adds 15 to 100 and to 1000 alike.
    double ApplyEffect(double power, double) const override { return power; }
    std::string FormatData(double value, int, const Format& format) const override
    {
        return FormatNumber(value, m_ShowPercentage, format);
    }
};

class BonusMultiplyAttributeSetting final : public BonusAttributeSetting {
    DESCRIBED(BonusMultiplyAttributeSetting, BonusAttributeSetting)
public:
    // Changes the text only; ApplyEffect still works with the pause bonus as it is stored.
    FIELD(bool, m_OfPause) = false; // between attacks: players read how much faster these come

    // A fraction of the base: 0.3 on 200 adds 60.
    double ApplyEffect(double power, double baseValue) const override { return power * baseValue; }
    std::string FormatData(double value, int userLevel, const Format& format) const override;
};

ENUMERATION(AttrEffectType, Multiply, Additive)
ENUMERATION(AttrApplyType, Positive, Negative)

/// What a target holds against an attack or a chance.
class DefenseEffectAttributeSetting final : public EffectAttributeSettings {
    DESCRIBED(DefenseEffectAttributeSetting, EffectAttributeSettings)
public:
    FIELD(bool, m_SP) = true; // shown as a percentage
    FIELD(AttrEffectType, m_ET) = AttrEffectType::Multiply;
    // With the default, a positive power lowers the value and a negative one raises it.
    FIELD(AttrApplyType, m_AT) = AttrApplyType::Negative;
    FIELD(eng::Colour, m_NegativeColor) = { 1, 0, 0, 1 };
    FIELD(LocalizedTermId, NegativDescription);
    FIELD(LocalizedTermId, LongNegativDescription);

    double ApplyEffect(double power, double baseValue) const override;
    // Goes by the sign of the stored value, whichever way m_AT applies it.
    eng::Colour GetColor(double value) const override { return value < 0 ? m_NegativeColor : NormalColor; }
    std::string FormatData(double value, int, const Format& format) const override
    {
        return FormatNumber(value, m_SP, format);
    }
    std::string GetDescription(double value, int userLevel) const override;
    std::string GetLongDescription(double value, int userLevel) const override;
};

} // namespace Corvane
