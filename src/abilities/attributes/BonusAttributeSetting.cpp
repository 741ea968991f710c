#include "abilities/attributes/BonusAttributeSetting.h"

namespace Corvane {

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
    return FormatNumber(value, true, format);
}

double DefenseEffectAttributeSetting::ApplyEffect(double power, double baseValue) const
{
    const double effect = m_ET == AttrEffectType::Additive ? power : baseValue * power;
    return m_AT == AttrApplyType::Positive ? effect : -effect;
}

std::string DefenseEffectAttributeSetting::GetDescription(double value, int userLevel) const
{
    return FormatData(value, userLevel, {}) + " "
        + (value < 0 ? NegativDescription : Description).GetTranslation();
}

std::string DefenseEffectAttributeSetting::GetLongDescription(double value, int userLevel) const
{
    return FormatData(value, userLevel, {}) + " "
        + (value < 0 ? LongNegativDescription : LongDescription).GetTranslation();
}

} // namespace Corvane
