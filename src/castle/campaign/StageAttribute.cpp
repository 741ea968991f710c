/*
 * Turns the growth parameters of enemy attributes into plain attribute values, for a campaign
 * stage or for the arena. Both GetAttributes methods pass their formula to Provide, which applies
 * it to each attribute and keeps the group. GetPowerForEmpireEvent condenses the same stage
 * formula into one number.
 */
#include "castle/campaign/StageAttribute.h"

#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

// These may be below 0, as ParamE is by default.
const CheckedNumbers<StageAttribute> Signed(
    NumberRange::AnySign, {"ParamA", "ParamB", "ParamC", "ParamD", "ParamE", "StageOffset"});

double ToOneDecimal(double value)
{
    // 0.25 becomes 2.5, then 2, and comes out as 0.2.
    return std::nearbyint(value * 10) / 10; // halves to even
}

template <class Calculate>
BasicAttributeProviderSetting Provide(
    const CalculatedAttributeProviderSetting& setting, Calculate&& calculate)
{
    BasicAttributeProviderSetting provided;
    provided.AttributeGroupId = setting.AttributeGroupId;
    for (const StageAttribute& attribute : setting.CalculatedAttributes) {
        ItemAttribute item;
        item.Sid = attribute.Sid;
        item.V = calculate(attribute);
        provided.Attributes.push_back(item);
    }
    return provided;
}

} // namespace

double StageAttribute::Calculate(int stageIndex, double additionalPower) const
{
    // With the defaults, stage index 0 gives i = 16, then 0.032 * 50272 / 12 = 134.06. Less ParamE
    // that is 254.06, and divided by 100 and rounded it is 2.5. Rounding comes before the
    // multipliers, so the result may have more decimals.
    const double i = stageIndex + StageOffset + 1;
    const double grown = (i / ParamD * ((ParamB * i + (ParamA + i * i)) / ParamC) - ParamE) / 100;
    return MultiplierAfterAdditionalPower * (ToOneDecimal(grown) * FinalMultiplier + additionalPower);
}

double StageAttribute::CalculateForArena(int trophies, float tierMultiplier, float streakModifier) const
{
    const auto tier = static_cast<double>(tierMultiplier);
    // The tier enters here and once more below, so this part grows with its square.
    const auto streak = static_cast<double>((streakModifier + 1) * tierMultiplier);
    // tierMultiplier must not be 0. With the defaults, 100 trophies, tier 1 and no streak add 10
    // here and give 1.4 in the end.
    const auto quotient = static_cast<double>(static_cast<float>(trophies) / (tierMultiplier * 10));
    const double grown = ((ParamA + ParamB) / ParamC * (tier / ParamD) * streak - ParamE + quotient) / 100;
    return ToOneDecimal(grown) * FinalMultiplier;
}

BasicAttributeProviderSetting CalculatedAttributeProviderSetting::GetAttributes(
    int stageIndex, double additionalPower) const
{
    return Provide(
        *this, [&](const StageAttribute& each) { return each.Calculate(stageIndex, additionalPower); });
}

BasicAttributeProviderSetting CalculatedAttributeProviderSetting::GetAttributesForArena(
    int trophies, float tierMultiplier, float streakModifier) const
{
    return Provide(*this, [&](const StageAttribute& each) {
        return each.CalculateForArena(trophies, tierMultiplier, streakModifier);
    });
}

double CalculatedAttributeProviderSetting::GetPowerForEmpireEvent(int stageIndex) const
{
    double sum = 0;
    for (const StageAttribute& attribute : CalculatedAttributes)
        sum += attribute.Calculate(stageIndex);
    return CalculatedAttributes.empty() ? 0 : sum / static_cast<double>(CalculatedAttributes.size());
}

} // namespace Corvane
