#include "abilities/bonus/screens/CardOfferScreen.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

/// Cards face down: one is free, a second one has a price, then the player takes what is turned.
class BossBonusAbilityRollScreen final : public CardOfferScreen {
    DESCRIBED(BossBonusAbilityRollScreen, CardOfferScreen)
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<eng::Object>, m_TapInfo); // until the first card is turned

    std::vector<eng::Handle<BonusAbilityRollItemWidget>> m_Turned; // in the order in which they were
    IInventoryController* m_InventoryController = nullptr;

    void Initialize(IContext& context) override
    {
        CardOfferScreen::Initialize(context);
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_ClaimButton->SetListener({this, &BossBonusAbilityRollScreen::OnClaimPressed});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        co_await CardOfferScreen::OnSetupBeforeShow(dataDelivery);
        m_Turned.clear();
        m_ClaimButton->object().setActive(false);
        m_TapInfo->setActive(true);
    }

    void OnCardClicked(BonusAbilityRollItemWidget& card) override
    {
        constexpr size_t MostCards = 2;
        if (card.IsRevealed() || m_Turned.size() >= MostCards || m_Roll->IsDecided())
            return;
        if (!m_Turned.empty()
            && (m_Roll->SecondCardPrice.Sid.IsEmpty()
                || !m_InventoryController->Consume(
                    {m_Roll->SecondCardPrice}, SaveUser::Now, {"Run", "SecondBossCard"})))
            return;
        m_Turned.emplace_back(&card);
        card.PlayRevealFlip(0);
        m_TapInfo->setActive(false);
        m_ClaimButton->object().setActive(true);
        ShowWhatIsLeft();
    }

    /// The others cost something now, or go when no further one can be had.
    void ShowWhatIsLeft() const
    {
        const bool isForSale = m_Turned.size() == 1 && !m_Roll->SecondCardPrice.Sid.IsEmpty()
            && m_InventoryController->HasEnoughItems({m_Roll->SecondCardPrice});
        for (const auto& card : m_Widgets) {
            const bool isTurned = std::ranges::find(m_Turned, card) != m_Turned.end();
            card->SetCosts(isForSale && !isTurned);
            if (!isForSale && !isTurned)
                card->PlayDisappear();
        }
    }

    void OnClaimPressed()
    {
        m_ClaimButton->object().setActive(false);
        eng::detach(TakeCards(m_Turned));
    }
};

} // namespace Corvane
