/*
 * Works out amounts and player texts for attributes that take from or give to a resource. Attack
 * damage grows with the user's level first and is then spread at random; the text shows both ends
 * of that same spread, so it agrees with what can be rolled.
 */
#include "abilities/attributes/AttackAttributeSetting.h"

#include "engine/data/Random.h"
#include "engine/text/PlayerFormat.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<AttackAttributeSetting> Shares(NumberRange::Share, {"DamageDispersion"});

} // namespace

// A damage of 120 with a dispersion of 0.1 has a spread of 12 and ends between 108 and 132.
// Without a spread no random number is drawn.
double AttackAttributeSetting::CalculateDamage(double baseDamage, int userLevel, double) const
{
    const double damage = GetBaseLevelDamage(baseDamage, userLevel);
    const float spread = Spread(damage);
    return spread == 0 ? damage : damage + static_cast<double>(eng::sharedRandom().range(-spread, spread));
}

// Null when the settings refer to none, as with `GetCriticalChance`; callers have to expect that.
const AttributeSettings* AttackAttributeSetting::GetCriticalMultiplier() const
{
    return CriticalMultiplier.IsEmpty() ? nullptr : CriticalMultiplier.GetSettings();
}

const AttributeSettings* AttackAttributeSetting::GetCriticalChance() const
{
    return CriticalChance.IsEmpty() ? nullptr : CriticalChance.GetSettings();
}

// The format is ignored, so the range looks the same with a pattern or without one.
std::string AttackAttributeSetting::FormatData(double value, int userLevel, const Format&) const
{
    const double damage = GetBaseLevelDamage(value, userLevel);
    const auto spread = static_cast<double>(Spread(damage));
    return eng::countForPlayer(damage - spread) + "-" + eng::countForPlayer(damage + spread);
}

std::string AttackAttributeSetting::GetDescription(double value, int userLevel) const
{
    return Description.GetTranslation() + " " + FormatData(value, userLevel, {});
}

std::string AttackAttributeSetting::GetLongDescription(double value, int userLevel) const
{
    return LongDescription.GetTranslation() + " " + FormatData(value, userLevel, {});
}

std::string GiveAttributeSettings::FormatData(double value, int, const Format& format) const
{
    // The size and the sign are kept apart so that a pattern can place each: 0.25 becomes 25 and
    // "+". Zero has no sign.
    const std::string number = eng::countForPlayer(std::abs(value) * 100);
    const std::string sign = value > 0 ? "+" : value < 0 ? "-" : "";
    if (!format.Pattern.empty())
        return eng::formatForPlayer(format.Pattern, number, format.OnlyValue ? "" : sign);
    return format.OnlyValue ? number : eng::percentForPlayer(sign + number);
}

} // namespace Corvane
