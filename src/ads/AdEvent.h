#pragma once

#include "engine/types/Described.h"

namespace Corvane {

/// What advertisers are told of players who allow it.
ENUMERATION(AdEventType, RewardedAdOpportunity, AdView, AdClicked, LevelStart, LevelComplete,
    VirtualResourceTransaction, TutorialComplete, EnergyDepleted, UseProp, GameShopEnter, Login, AppOpen,
    FriendInvite)
ENUMERATION(AdResource, None, Coins, Gems, Energy, Xp, Materials, Tickets, Other)

struct AdEvent {
    AdEventType Type;
    int Value = 0; // the stage, or what was won or lost
    AdResource Resource = AdResource::None;
};

} // namespace Corvane
