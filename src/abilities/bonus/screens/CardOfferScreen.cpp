#include "abilities/bonus/screens/CardOfferScreen.h"

#include "abilities/bonus/BonusDetails.h"
#include "engine/tasks/Wait.h"
#include "shop/IPurchaseService.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void CardOfferScreen::Initialize(IContext& context)
{
    m_InputBlockingService = context.Services().Require<IInputBlockingService>();
}

eng::Task<> CardOfferScreen::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    m_Roll = dataDelivery.Require<BonusAbilityRollData>()->shared_from_this();
    ShowCards();
    return eng::finished();
}

void CardOfferScreen::ShowCards()
{
    m_Widgets.clear();
    m_Taken.clear();
    const auto cards = PopulateChildWidgets(
        *m_ContentRoot, *m_CardTemplate, m_Roll->RolledItems.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->SetItem(m_Roll->RolledItems[i]);
        cards[i]->Clicked.clear();
        cards[i]->Clicked.add({this, &CardOfferScreen::OnCardClicked});
        cards[i]->DetailsWanted.clear();
        cards[i]->DetailsWanted.add({this, &CardOfferScreen::OnDetailsWanted});
        m_Widgets.emplace_back(cards[i]);
    }
}

bool CardOfferScreen::IsTaken(const BonusAbilityRollItemWidget& card) const
{
    return std::ranges::find(m_Taken, card.GetCard()) != m_Taken.end();
}

ShopProductSettingsId CardOfferScreen::GetReRollProduct() const
{
    const auto& shop = Service<IPurchaseService>();
    for (const ShopProductSettingsId& product : m_Roll->ReRollProducts)
        if (shop.CanBuyProduct(product).Tier)
            return product;
    const bool isOnSale = !m_Roll->ReRollProducts.empty()
        && !shop.GetNumberOfPriceTiers(m_Roll->ReRollProducts.back()).IsSoldOut();
    return isOnSale ? m_Roll->ReRollProducts.back() : ShopProductSettingsId();
}

void CardOfferScreen::OnDetailsWanted(BonusAbilityRollItemWidget& card)
{
    OpenBonusDetails(Context(), card.GetCard());
}

eng::Task<> CardOfferScreen::Wait(double seconds) const
{
    co_await eng::delay(seconds, eng::Clock::Real, eng::life(*this));
}

size_t CardOfferScreen::Picks() const
{
    return std::min(static_cast<size_t>(m_Roll->Picks), m_Widgets.size());
}

eng::Task<> CardOfferScreen::TakeCards(std::vector<eng::Handle<BonusAbilityRollItemWidget>> cards)
{
    const eng::Subscription blocked = Block();
    BonusAbilities taken;
    for (const auto& card : cards)
        taken.push_back(card->GetCard());
    const std::vector<eng::Vec3> places = m_SpawnedCardsWidget->GetPlacesFor(taken);
    for (size_t i = 0; i < cards.size(); ++i)
        cards[i]->PlayFlight(
            places[i], static_cast<double>(m_FlyStagger) * static_cast<double>(i), m_FlyDuration);
    if (m_Taken.size() + taken.size() >= Picks()) {
        HideButtons();
        for (const auto& card : m_Widgets)
            if (!IsTaken(*card) && std::ranges::find(cards, card) == cards.end())
                card->PlayDisappear();
    }
    const double lastStart = static_cast<double>(m_FlyStagger) * static_cast<double>(cards.size() - 1);
    co_await Wait(lastStart + static_cast<double>(m_FlyDuration));
    m_SpawnedCardsWidget->Land(taken);
    co_await Wait(static_cast<double>(m_CloseDelay));
    m_Taken.insert(m_Taken.end(), taken.begin(), taken.end());
    if (m_Taken.size() >= Picks())
        m_Roll->SelectItems(m_Taken);
}

} // namespace Corvane
