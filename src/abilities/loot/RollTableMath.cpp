#include "abilities/loot/RollTableMath.h"

#include <cmath>

namespace Corvane {

namespace {

using enum ItemAmountCalculationType;

/// What the curves add to X. They are in single precision: the authored tables are balanced on these steps.
float Rise(ItemAmountCalculationType type, int y, int progressLevel)
{
    const auto level = static_cast<float>(progressLevel), shift = static_cast<float>(y);
    switch (type) {
    case BF_Stage_Drop_Gold_X_p_Equation_YisLogOffset:
        return 5 * std::floor(std::log10((level + 4) / 5) * (shift + 8.5f));
    case BF_Stage_Drop_Scrolls_X_p_Equation:
        return std::floor(std::log10(level + 11) * 11 - 12);
    case BF_Stage_X_p_StageLevel_x_Y:
        return level * shift;
    case BF_Stage_Drop_Units_X_p_Equation:
        return 3 * std::floor(std::log10((level + 15) / 10) * (shift + 30) - 9);
    default:
        return 0;
    }
}

/// 1 at the peak.
float PeakShare(eng::Int2 values, int progressLevel)
{
    const auto distance = static_cast<float>(values.x + progressLevel), size = static_cast<float>(values.y);
    return size / (size + distance * distance);
}

} // namespace

eng::Int2 RollTableMath::CalculateAmount(ItemAmountCalculationType type, eng::Int2 values, int progressLevel)
{
    if (type == UseAmount)
        return values;
    const int amount = type == BF_Stage_Rarity_XpeakLevel_YsizeOfPeak
        ? eng::nearestInt(static_cast<double>(std::floor(PeakShare(values, progressLevel) * 100)))
        : values.x + eng::nearestInt(static_cast<double>(Rise(type, values.y, progressLevel)));
    return eng::Int2(std::max(amount, 0));
}

double RollTableMath::CalculateWeight(ItemAmountCalculationType type, eng::Int2 values, int progressLevel)
{
    if (type == BF_Stage_Rarity_XpeakLevel_YsizeOfPeak)
        return static_cast<double>(PeakShare(values, progressLevel));
    return values.x + static_cast<double>(Rise(type, values.y, progressLevel));
}

} // namespace Corvane
