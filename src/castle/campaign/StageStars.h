#pragma once

#include "engine/types/Described.h"

#include <array>
#include <bit>

namespace Corvane {

/// What a player has achieved in a stage, as flags: three stars at the normal difficulty, one at the hard
/// one.
ENUMERATION(StageStars, None, Star1 = 1, Star2 = 2, Star3 = 4, Star4 = 1024, CommonStars = 7, AllStars = 1031)

/// The chest that each star opens; saved as flags.
ENUMERATION(StageClearRewardType, None, First = 1, Second = 2, Third = 4, Fourth = 8)

ENUMERATION(StageClearRewardState, Locked, Unlocked, Collected)

constexpr StageStars operator|(StageStars a, StageStars b)
{
    return static_cast<StageStars>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr StageStars operator&(StageStars a, StageStars b)
{
    return static_cast<StageStars>(static_cast<int>(a) & static_cast<int>(b));
}
constexpr bool HasAll(StageStars stars, StageStars wanted)
{
    return (stars & wanted) == wanted;
}

inline constexpr std::array CommonChests
    = {StageClearRewardType::First, StageClearRewardType::Second, StageClearRewardType::Third};
inline constexpr std::array AllChests = {StageClearRewardType::First, StageClearRewardType::Second,
    StageClearRewardType::Third, StageClearRewardType::Fourth};

/// Among the four, from 0.
constexpr size_t PlaceOf(StageClearRewardType chest)
{
    return static_cast<size_t>(std::countr_zero(static_cast<unsigned>(chest)));
}

/// The star that opens a chest.
constexpr StageStars StarOf(StageClearRewardType chest)
{
    return chest == StageClearRewardType::Fourth ? StageStars::Star4
                                                 : static_cast<StageStars>(static_cast<int>(chest));
}

} // namespace Corvane
