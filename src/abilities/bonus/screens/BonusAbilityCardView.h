#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"

namespace Corvane {

/// The face of a card: name, picture, effect, rarity, and whose card it is.
class BonusAbilityCardView final : public eng::Component {
    DESCRIBED(BonusAbilityCardView, eng::Component)
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks); // coloured by the rarity
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Image>, m_OwnerIcon);
    FIELD(eng::Handle<TextHandler>, m_Name); // the rest may be none
    FIELD(eng::Handle<TextHandler>, m_Details);
    FIELD(eng::Colour, m_ValueColour); // of the numbers in its text
    FIELD(std::vector<eng::Handle<eng::Object>>, m_RarityPips); // one for a common card, and so on

public:
    void SetCard(const BonusAbilitySetting& card, int upgradeTier);
};

/// Paints blocks in the colours of a rarity; without one they stay as they are.
void ShowRarity(const std::vector<eng::Handle<eng::Block>>& blocks, const RaritySettingId& rarity);

} // namespace Corvane
