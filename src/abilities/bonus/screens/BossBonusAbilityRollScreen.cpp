#include "abilities/bonus/screens/CardOfferScreen.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/LackingItem.h"
#include "shop/IPurchaseService.h"

namespace Corvane {

/// Cards face down: one is free, a second one has a price, then the player takes what is turned.
class BossBonusAbilityRollScreen final : public CardOfferScreen {
    DESCRIBED(BossBonusAbilityRollScreen, CardOfferScreen)
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<eng::Object>, m_TapInfo); // until the first card is turned
    FIELD(int, m_CardsPerRow) = 3;
    FIELD(eng::Vec2, m_CardSteps) { 366, 800 }; // from one to the next, canvas units
    FIELD(float, m_AppearStagger) = 0.06f;

    std::vector<eng::Handle<BonusAbilityRollItemWidget>> m_Turned; // in the order in which they were
    eng::Handle<BonusAbilityRollItemWidget> m_Wanted; // while its price is paid
    IPurchaseService* m_Shop = nullptr;
    float m_ShakeTimer = 0; // real seconds until the hidden cards ask for attention

    void Initialize(IContext& context) override
    {
        CardOfferScreen::Initialize(context);
        m_Shop = context.Services().Require<IPurchaseService>();
        m_ClaimButton->SetListener({this, &BossBonusAbilityRollScreen::OnClaimPressed});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        co_await CardOfferScreen::OnSetupBeforeShow(dataDelivery);
        Arrange();
        m_Turned.clear();
        m_ClaimButton->object().setActive(false);
        m_TapInfo->setActive(true);
        eng::detach(Appear());
    }

    /// In rows, each of them in the middle.
    void Arrange() const
    {
        const int count = static_cast<int>(m_Widgets.size());
        const int rows = (count + m_CardsPerRow - 1) / m_CardsPerRow;
        for (int i = 0; i < count; ++i) {
            const int row = i / m_CardsPerRow;
            const int inRow = std::min(m_CardsPerRow, count - row * m_CardsPerRow);
            const eng::Vec2 fromMiddle(static_cast<float>(2 * (i % m_CardsPerRow) - inRow + 1) / 2,
                static_cast<float>(rows - 1 - 2 * row) / 2);
            eng::Rectangle::require(m_Widgets[static_cast<size_t>(i)]->object())
                .setPosition(fromMiddle * m_CardSteps);
        }
    }

    eng::Task<> Appear()
    {
        constexpr double FirstCard = 0.3, Landing = 0.3;
        const eng::Subscription blocked = Block();
        double start = FirstCard;
        for (const auto& card : m_Widgets) {
            card->PlayAppear(start);
            start += static_cast<double>(m_AppearStagger);
        }
        m_ShakeTimer = 0;
        co_await Wait(start + Landing);
    }

    void OnUpdate(float, bool isTopScreen) override
    {
        constexpr float ShakeInterval = 4;
        if (!isTopScreen || IsBlocked() || m_Roll->IsDecided())
            return;
        m_ShakeTimer -= eng::realFrameTime();
        if (m_ShakeTimer > 0)
            return;
        m_ShakeTimer = ShakeInterval;
        ShowPrices(); // a video may have been loaded, or have gone
        for (const auto& card : m_Widgets)
            if (!card->IsRevealed() && (m_Turned.empty() || CanTurnAnother()))
                card->PlayIdleShake();
    }

    // --- turning

    bool IsAnotherForSale() const { return m_Turned.size() == 1 && !m_Roll->SecondCardProduct.IsEmpty(); }
    bool CanTurnAnother() const
    {
        return IsAnotherForSale() && m_Shop->CanBuyProduct(m_Roll->SecondCardProduct).Tier;
    }

    void OnCardClicked(BonusAbilityRollItemWidget& card) override
    {
        if (card.IsRevealed() || m_Roll->IsDecided())
            return;
        if (m_Turned.empty())
            Turn(card);
        else if (CanTurnAnother())
            Buy(card);
        else if (IsAnotherForSale())
            ShowWhatLacks(card);
    }

    void ShowWhatLacks(const BonusAbilityRollItemWidget& card) const
    {
        const InventoryItemCreateData price = m_Shop->GetPriceLabel(m_Roll->SecondCardProduct).Item;
        if (!price.Sid.IsEmpty()) // else it's a video that has just gone
            LeadToMore(Context(), Service<IInventoryController>().GetMissingItem({price}), card.object());
    }

    void Buy(BonusAbilityRollItemWidget& card)
    {
        m_Wanted = &card;
        eng::detach(m_Shop->BuyShopProduct(
            m_Roll->SecondCardProduct, {.Give = {this, &BossBonusAbilityRollScreen::TurnWanted}}));
    }
    void TurnWanted() { Turn(*m_Wanted); }

    void Turn(BonusAbilityRollItemWidget& card)
    {
        m_Turned.emplace_back(&card);
        card.PlayRevealFlip(0);
        m_TapInfo->setActive(false);
        m_ClaimButton->object().setActive(true);
        ShowWhatIsLeft();
    }

    /// The others cost something now, or go when no further one can be had.
    void ShowWhatIsLeft() const
    {
        ShowPrices();
        if (IsAnotherForSale())
            return;
        for (const auto& card : m_Widgets)
            if (!card->IsRevealed())
                card->PlayDisappear();
    }
    void ShowPrices() const
    {
        const IPurchaseService::PriceLabel price = IsAnotherForSale()
            ? m_Shop->GetPriceLabel(m_Roll->SecondCardProduct)
            : IPurchaseService::PriceLabel();
        for (const auto& card : m_Widgets)
            card->SetPrice(card->IsRevealed() ? IPurchaseService::PriceLabel() : price);
    }

    void OnClaimPressed() { eng::detach(TakeCards(m_Turned)); }
    void HideButtons() override { m_ClaimButton->object().setActive(false); }
};

} // namespace Corvane
