/*
 * Writes bonuses and defence effects as players read them, and computes what a defence effect
 * changes. It also has a check that hints at item values which look like percentages written as
 * whole numbers.
 */
#include "abilities/attributes/BonusAttributeSetting.h"

#include "abilities/attributes/ItemAttribute.h"
#include "battle/GameplayCommonSetting.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

#include <cmath>

namespace Corvane {

namespace {

/// A fifth less time between attacks is a quarter more attacks.
double PaceAfter(double pauseBonus)
{
    // Needs a bonus above -1, where the pause would be gone.
    const double gain = 1 / (1 + pauseBonus) - 1;
    // Gains from 10% on are rounded to whole percents: a pause bonus of -0.3 gives 0.4286, shown
    // as 43%. Smaller ones keep their decimals, as rounding would distort them most.
    return std::abs(gain) < 0.1 ? gain : std::round(gain * 100) / 100;
}

/// Late stages multiply these by a hundred and more.
bool IsStrengthOfEnemies(const AttributeSettingId& attribute)
{
    const auto* common = SettingsManager::Get<GameplayCommonSetting>();
    return common
        && (attribute == common->EnemyHealthAttributeId || attribute == common->EnemyAttackAttributeId);
}

const CheckedClass<ItemAttribute> Doubted(
    [](const ItemAttribute& item) {
        constexpr double Most = 10;
        const auto* bonus = item.Sid.IsValid()
            ? dynamic_cast<const BonusMultiplyAttributeSetting*>(item.Sid.GetSettings())
            : nullptr;
        // Multipliers are fractions, so 30 would mean +3000%. The size counts with either sign,
        // and other kinds of attribute pass, as the cast gives null for them.
        return bonus && std::abs(item.V) >= Most && !IsStrengthOfEnemies(item.Sid)
            ? Mistakes{"is " + bonus->FormatData(item.V, 1, {}) + ": 0.3 would be +30%"}
            : Mistakes();
    },
    Verdict::Hint);

} // namespace

std::string BonusAttributeSetting::GetDescription(double value, int userLevel) const
{
    return Description.GetTranslation() + " " + FormatData(value, userLevel, {});
}

std::string BonusAttributeSetting::GetLongDescription(double value, int userLevel) const
{
    if (!LongDescription.HasValidTermId())
        return GetDescription(value, userLevel);
    return LongDescription.GetTranslation() + " " + FormatData(value, userLevel, {});
}

std::string BonusMultiplyAttributeSetting::FormatData(double value, int, const Format& format) const
{
    return FormatNumber(m_OfPause ? PaceAfter(value) : value, true, format);
}

// Returns the change and not the new value: 0.25 on a base of 200, multiplied and negative, gives
// -50. Additive ignores the base.
double DefenseEffectAttributeSetting::ApplyEffect(double power, double baseValue) const
{
    const double effect = m_ET == AttrEffectType::Additive ? power : baseValue * power;
    return m_AT == AttrApplyType::Positive ? effect : -effect;
}

std::string DefenseEffectAttributeSetting::GetDescription(double value, int userLevel) const
{
    // The wording follows the sign of the value, and 0 takes the ordinary one.
    return FormatData(value, userLevel, {}) + " "
        + (value < 0 ? NegativDescription : Description).GetTranslation();
}

std::string DefenseEffectAttributeSetting::GetLongDescription(double value, int userLevel) const
{
    return FormatData(value, userLevel, {}) + " "
        + (value < 0 ? LongNegativDescription : LongDescription).GetTranslation();
}

} // namespace Corvane
