/*
 * Fills one roll with the named cards and the texts of its products, shows it in a scenery and
 * waits for the screen. The roll is shared with the scenery, so tests set its options before Show
 * and read the choice from it later.
 */
#include "abilities/bonus/CardOffer.h"

#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

CardOffer::CardOffer(Player& player, const std::vector<const char*>& cards)
    : m_Player(player)
{
    for (const char* card : cards)
        Roll->RolledItems.push_back(CardNamed(card));
    Roll->Number = 2;
    Roll->Count = 5;
    Roll->ReRollProducts.emplace_back().setText("Shop/Products/New Cards");
    Roll->TakeAllProduct.setText("Shop/Products/All Cards");
    Roll->SecondCardProduct.setText("Shop/Products/Second Card");
    Roll->ExclusiveCardProduct.setText("Shop/Products/Exclusive Card");
}

void CardOffer::Show(const char* scenery)
{
    const auto id = Named<ScenerySettingId>(std::string("Sceneries/") + scenery);
    SceneryData data;
    data.Add(Roll);
    m_Player.WaitFor(m_Player.Service<ISceneryService>().Show(id, data).WaitForShow());
    m_Player.Wait(1.5);
}

std::string CardOffer::Taken() const
{
    std::string names;
    // The comma goes before every name but the first, as in "Masons, Drums".
    for (const BonusAbilitySettingId& card : Roll->Selected())
        names += (names.empty() ? "" : ", ") + card->GetName();
    return names;
}

} // namespace Corvane
