#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "inventory/RewardInfo.h"

namespace Corvane {

/// A level that the player is told of, with what it has brought.
struct LevelUpInfo final : Locatable {
    int LevelToAnnounce = 0;
    RewardInfo Reward;
    std::vector<BonusAbilitySettingId> NewUnits; // the cards of those that it has brought
};

/// As players know them: the token that opens a unit's card stands for the card.
ItemList TokensAsCards(ItemList rewards);

} // namespace Corvane
