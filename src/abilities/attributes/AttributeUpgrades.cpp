/*
 * Lets a base value grow with a unit's level. The first upgrade listed for an attribute decides,
 * and an attribute without one keeps its base.
 */
#include "abilities/attributes/AttributeUpgrades.h"

#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<AttributeUpgrade> Signed(NumberRange::AnySign, {"CalculatedValue"});

} // namespace

double AttributeUpgrade::Apply(int level, double baseValue) const
{
    // Level 1 and below take no steps: with 0.1 a level, MultiplyCalculated makes 130 of 100 at
    // level 4.
    const int steps = std::max(0, level - 1);
    if (Behaviour == AttrOverrideBehaviour::AddPerLevel)
        return baseValue + CalculatedValue * steps;
    if (Behaviour == AttrOverrideBehaviour::MultiplyCalculated)
        return baseValue * (1 + CalculatedValue * steps);
    // Must come before the lookup, where the size less 1 would wrap for an empty list.
    if (ValuesPerLevel.empty())
        return baseValue;
    // With three entries, level 5 reads entry 2 and a negative level reads entry 0.
    const double value
        = ValuesPerLevel[std::min(static_cast<size_t>(std::max(0, level)), ValuesPerLevel.size() - 1)];
    switch (Behaviour) {
    case AttrOverrideBehaviour::Additive:
        return baseValue + value;
    case AttrOverrideBehaviour::Multiply:
        return baseValue * value;
    default:
        return value;
    }
}

double LeveledUpgrades::GetAttributeData(const AttributeSettingId& id, double baseValue) const
{
    for (const AttributeUpgrade& upgrade : m_Upgrades.m_Upgrades)
        if (upgrade.AttrId == id)
            return upgrade.Apply(m_Level, baseValue);
    return baseValue;
}

} // namespace Corvane
