#pragma once

#include "inventory/RewardInfo.h"

namespace Corvane {

/// A level that the player is told of, with what it has brought.
struct LevelUpInfo final : Locatable {
    int LevelToAnnounce = 0;
    RewardInfo Reward;
};

/// As players know them: the token that opens a unit's card stands for the card.
ItemList TokensAsCards(ItemList rewards);

} // namespace Corvane
