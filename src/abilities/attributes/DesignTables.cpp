/*
 * Holds the balancing formulas for experience, levels, health and armour, mostly powers of a level
 * and the ways back from them. They keep no state, but the required attribute level is drawn at
 * random, so equal calls can differ. Where a result becomes whole, some formulas cut it off and
 * others round, which decides the level at the borders.
 */
#include "abilities/attributes/DesignTables.h"

#include "engine/data/Random.h"

#include <algorithm>
#include <cmath>

namespace Corvane {

namespace {

constexpr int EnemyHealthLevelOffset = 2;
constexpr double EnemyHealthExponent = 2.3;
constexpr double NearlyWhole = 0.01f; // so that 99.9999 counts as 100

[[noreturn]] void RefuseEquation(const char* name, int value)
{
    throw eng::Error(eng::ErrorKind::Argument, std::string(name) + " " + std::to_string(value));
}

/// The nearest whole number, of two the even one.
int Rounded(double value)
{
    return static_cast<int>(std::nearbyint(value));
}

double XPUnit(float rarityXpPower, float rankXpPower)
{
    // Rounded here, so that both directions of the experience formula use the same whole unit.
    return Rounded(rarityXpPower * rankXpPower * static_cast<float>(DesignTables::BaseXP));
}

} // namespace

int DesignTables::GetItemXP(int itemLevel, float rarityXpPower, float rankXpPower)
{
    return static_cast<int>(
        XPUnit(rarityXpPower, rankXpPower) * std::pow(itemLevel, XPExponent) + NearlyWhole);
}

int DesignTables::GetItemXPToLevel(int64_t xp, float rarityXpPower, float rankXpPower)
{
    // The powers must give a unit of at least 1, as this divides by it.
    const double units = static_cast<double>(xp) / XPUnit(rarityXpPower, rankXpPower);
    // Without the allowance, a root of 6.9999 would come back as level 6 instead of 7.
    return static_cast<int>(std::pow(units, 1 / XPExponent) + NearlyWhole);
}

int DesignTables::GetLevelFromPower(double power)
{
    // The way back from GetManaAndHealth: level 1 has 25, whose root less 9 is 0.97. Rounding
    // makes that 1, where cutting off would give 0.
    return Rounded(std::pow(power, 1 / 1.4) - 9);
}

double DesignTables::GetUserLevelPower(int level)
{
    return std::pow(level, 1.1) + 9;
}

int64_t DesignTables::GetManaAndHealth(int level)
{
    return static_cast<int64_t>(std::pow(level + 9, 1.4));
}

/// by design: with another exponent than the way back, so the level of that health is a lower one.
int64_t DesignTables::GetEnemyHealth(int level)
{
    return static_cast<int64_t>(std::pow(level + EnemyHealthLevelOffset, 2.1));
}

int DesignTables::GetEnemyLevelFromHealth(double health)
{
    // Level 10 has 184 health, which leads back to level 7.
    return static_cast<int>(std::pow(health, 1 / EnemyHealthExponent) - EnemyHealthLevelOffset);
}

DesignTables::Levels DesignTables::GetRequiredAttributeLevels(int userLevel)
{
    // At level 10, First is 17, because 12.5 rounds to the even 12, and End is 31.
    return {Rounded(static_cast<float>(userLevel) * 1.25f) + 5, Rounded(userLevel * 5 * 0.5) + 6};
}

int DesignTables::GetRequiredAttributeLevel(int userLevel)
{
    const Levels levels = GetRequiredAttributeLevels(userLevel);
    return eng::sharedRandom().range(levels.First, levels.End);
}

double DesignTables::GetDmgReduction(int level, double armor)
{
    // Armour up to 18 has no effect; the lower limit also keeps a negative number out of the
    // fractional power.
    const double effect = std::pow(std::max(0., (armor - 18) * 0.5), 2. / 3);
    // Comes near 0.85 but doesn't pass it. Armour of 146 gives an effect of 16, which is about
    // 0.20 at level 10 and less at higher levels. The level must be above 0.
    return (85 - std::exp(effect / level * -0.0017 * 100) * 85) / 100;
}

int DesignTables::GetEnemyLevel(int userLevel)
{
    return Rounded((userLevel - 1) * 1.3);
}

double DesignTables::BetBodyValue(int level, BodyMathEquationType mathEquation)
{
    switch (mathEquation) {
    case BodyMathEquationType::PlayerAttack:
        return level;
    case BodyMathEquationType::PlayerArmor:
        return std::pow(level, 1.5);
    }
    // This doesn't return, so the function needs no value after the switch.
    RefuseEquation("mathEquation", static_cast<int>(mathEquation));
}

int64_t DesignTables::GetPropertyLevelXPs(int level, PropertyLevelEquationType propertyLevelEquationType)
{
    if (propertyLevelEquationType != PropertyLevelEquationType::PlayerLevel)
        RefuseEquation("propertyLevelEquationType", static_cast<int>(propertyLevelEquationType));
    // Rounded up: level 1 gives 10, and level 2 gives 65 from 64.98.
    return static_cast<int64_t>(std::ceil(std::pow(level, 2.7) * 10));
}

} // namespace Corvane
