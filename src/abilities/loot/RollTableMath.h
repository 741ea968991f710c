#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

namespace Corvane {

/// How an amount or a weight follows from the two numbers that a designer gives, X and Y, and from how far
/// the player has come in the campaign.
ENUMERATION(ItemAmountCalculationType,
    UseAmount, // an amount from X to Y; a weight of X
    BF_Stage_Drop_Gold_X_p_Equation_YisLogOffset, // these begin at X and rise
    BF_Stage_Drop_Scrolls_X_p_Equation, //
    BF_Stage_X_p_StageLevel_x_Y, //
    BF_Stage_Drop_Units_X_p_Equation, //
    BF_Stage_Rarity_XpeakLevel_YsizeOfPeak) // a share that is highest where the level is -X

struct RollTableMath {
    /// The fewest and the most; never below 0.
    static eng::Int2 CalculateAmount(ItemAmountCalculationType type, eng::Int2 values, int progressLevel);
    static double CalculateWeight(ItemAmountCalculationType type, eng::Int2 values, int progressLevel);
};

} // namespace Corvane
