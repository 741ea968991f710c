#pragma once

#include "abilities/AbilityIds.h"
#include "core/Locatable.h"

namespace Corvane {

class IContext;

/// Tells the details screen which card to show.
struct ShownBonusAbility final : Locatable {
    explicit ShownBonusAbility(BonusAbilitySettingId card)
        : Card(card)
    {
    }
    BonusAbilitySettingId Card;
};

/// All that a card gives, in battles and outside. Nothing opens while cards are switched off.
void OpenBonusDetails(const IContext& context, const BonusAbilitySettingId& card);

} // namespace Corvane
