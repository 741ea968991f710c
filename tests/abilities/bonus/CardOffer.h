#pragma once

#include "abilities/bonus/BonusAbilityRollData.h"
#include "play/Player.h"

namespace Corvane {

inline BonusAbilitySettingId CardNamed(const std::string& name)
{
    return Named<BonusAbilitySettingId>("Items/BonusAbilityCollection/" + name);
}

/// A choice of cards on its screen, without the run that offers it.
class CardOffer {
public:
    CardOffer(Player& player, const std::vector<const char*>& cards);
    void Show(const char* scenery); // until the cards can be tapped

    const ItemSettingsID Gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    std::shared_ptr<BonusAbilityRollData> Roll = std::make_shared<BonusAbilityRollData>(); // set it up before
    std::string Taken() const; // in the order of the choice

private:
    Player& m_Player;
};

} // namespace Corvane
