#pragma once

#include "abilities/attributes/ElementWidget.h"
#include "abilities/bonus/BonusAbilitySetting.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryIds.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

class UnitInventoryItem;

/// The one face that bonus cards have everywhere: name, picture, effect, rarity, whose card it is, and what
/// is special about it.
class CardPreviewItemWidget final : public ScreenWidget {
    DESCRIBED(CardPreviewItemWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks); // coloured by the rarity
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::AssetRef<eng::Material>, m_RareLook); // of the pictures of rare cards
    FIELD(int, m_RareFrom) = 4; // pips
    FIELD(eng::Handle<eng::Image>, m_OwnerIcon);
    FIELD(eng::Handle<TextHandler>, m_CardName); // the rest may be none
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Colour, m_ValueColour); // of the numbers in its text
    FIELD(std::vector<eng::Handle<eng::Object>>, m_RarityPips); // one for a common card, and so on
    FIELD(eng::Handle<ElementWidget>, m_Element);
    FIELD(eng::Handle<eng::Object>, m_LevelGroup); // of the unit that it brings, or the tier that opens it
    FIELD(eng::Handle<TextHandler>, m_Level); // "7", or "II"
    FIELD(eng::Handle<eng::Object>, m_ExclusiveGroup); // marks: at most one is shown, the first that fits
    FIELD(eng::Handle<eng::Object>, m_EliteGroup);
    FIELD(eng::Handle<eng::Object>, m_ComboGroup);
    FIELD(eng::Handle<eng::Object>, m_ChainGroup);
    FIELD(eng::Handle<eng::Object>, m_GuestGroup); // who joins this battle, but isn't the player's yet
    FIELD(eng::Handle<eng::Object>, m_HeroGroup); // who joins the battle

public:
    void SetCard(const BonusAbilitySetting& card) { SetCard(card, card.GetUpgradeTier(Context())); }
    void SetCard(const BonusAbilitySetting& card, int upgradeTier); // as it is, or would be, at that one
};

/// Paints blocks in the colours of a rarity; without one they stay as they are.
void ShowRarity(const std::vector<eng::Handle<eng::Block>>& blocks, const RaritySettingId& rarity);

/// The player's card of the hero, weapon or trap that a bonus card brings; none for those that bring nobody.
const UnitInventoryItem* FindBroughtUnit(const IContext& context, const BonusAbilitySetting& card);

} // namespace Corvane
