/*
 * Holds the parameters of enemy growth, one StageAttribute for each attribute, and the group that
 * they are provided for.
 */
#pragma once

#include "abilities/attributes/ItemAttribute.h"

namespace Corvane {

/// How an attribute of all enemies grows from stage to stage.
struct StageAttribute {
    DESCRIBED(StageAttribute)
    FIELD(AttributeSettingId, Sid);
    // Moves the start of the curve: the default lets stage index 0 count as 16.
    FIELD(int, StageOffset) = 15;
    FIELD(double, ParamA) = 50000;
    FIELD(double, ParamB) = 1;
    // ParamC and ParamD are divisors and must not be 0.
    FIELD(double, ParamC) = 12;
    FIELD(double, ParamD) = 500;
    // Subtracted before the division by 100, so the default raises the result by 1.2.
    FIELD(double, ParamE) = -120;
    FIELD(double, FinalMultiplier) = 1;
    // Applies to the growth and the additional power together; the arena formula leaves it out.
    FIELD(double, MultiplierAfterAdditionalPower) = 1;

    double Calculate(int stageIndex, double additionalPower = 0) const;
    double CalculateForArena(int trophies, float tierMultiplier, float streakModifier) const;
};

struct CalculatedAttributeProviderSetting {
    DESCRIBED(CalculatedAttributeProviderSetting)
    FIELD(Corvane::AttributeGroupId, AttributeGroupId);
    FIELD(std::vector<StageAttribute>, CalculatedAttributes);

    BasicAttributeProviderSetting GetAttributes(int stageIndex, double additionalPower = 0) const;
    BasicAttributeProviderSetting GetAttributesForArena(
        int trophies, float tierMultiplier, float streakModifier) const;
    double GetPowerForEmpireEvent(int stageIndex) const; // the mean of all; 0 without any
};

} // namespace Corvane
