#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/ICardLedger.h"
#include "abilities/bonus/RollMessages.h"
#include "abilities/bonus/screens/CardOfferScreen.h"
#include "engine/app/App.h"
#include "engine/data/Random.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Group.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// One of three cards: a tap chooses, the button takes it. Exclusive ones have a price.
class BasicBonusAbilityRollScreen final : public CardOfferScreen {
    DESCRIBED(BasicBonusAbilityRollScreen, CardOfferScreen)
    FIELD(eng::Handle<TextHandler>, m_Head); // where it is, and which choice of how many
    FIELD(LocalizedTermId, m_NumberText); // {0}: which choice it is, {1}: of how many
    FIELD(eng::Handle<eng::Object>, m_Elements); // whose fighters may come
    FIELD(eng::Handle<ElementWidget>, m_Element); // what each of them is a copy of
    FIELD(eng::Handle<TextHandler>, m_Line); // what the chosen card would do, or else what the last ones did
    FIELD(eng::Handle<GuiButton>, m_TakeButton);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // in its place, for cards with a price
    FIELD(eng::Handle<eng::Group>, m_Offers); // the two below
    FIELD(eng::Handle<PayButtonWidget>, m_ReRollButton);
    FIELD(eng::Handle<PayButtonWidget>, m_TakeAllButton);
    FIELD(eng::Handle<eng::Object>, m_AutoSelectGroup); // only while chance may decide
    FIELD(eng::Handle<TextHandler>, m_TimeCountDown);
    FIELD(LocalizedTermId, m_TimeText); // {0}: seconds
    FIELD(eng::Handle<ProgressBarWidget>, m_TimeCountDownProgress);

    eng::Handle<BonusAbilityRollItemWidget> m_Chosen;
    float m_TimeLeft = 0; // real seconds until chance decides
    int m_ShownNumber = 0; // of the offer
    bool m_NeedsReveal = false;
    bool m_IsTurning = false; // the cards, face up
    double m_CardPricesLookAt = 0; // real time

    void Initialize(IContext& context) override
    {
        CardOfferScreen::Initialize(context);
        m_TakeButton->SetListener({this, &BasicBonusAbilityRollScreen::TakeChosen});
        m_BuyButton->Bought.add({this, &BasicBonusAbilityRollScreen::TakeChosen});
        m_ReRollButton->Bought.add({this, &BasicBonusAbilityRollScreen::OnReRollBought});
        m_TakeAllButton->Bought.add({this, &BasicBonusAbilityRollScreen::TakeAll});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        co_await CardOfferScreen::OnSetupBeforeShow(dataDelivery);
        StartOffer();
        m_NeedsReveal = true;
    }

    void StartOffer()
    {
        m_ShownNumber = m_Roll->Number;
        m_TimeLeft = m_Roll->AutoSelectTime;
        m_AutoSelectGroup->setActive(m_TimeLeft > 0);
        ShowTimeLeft();
        ShowHead();
        Choose(nullptr);
        m_Offers->object().setActive(true);
        ShowPrices();
    }

    void ShowHead() const
    {
        std::string text = m_Roll->Place;
        if (m_Roll->Count > 1)
            text += (text.empty() ? "" : "\n")
                + m_NumberText.GetTranslationFormatted(m_Roll->Number, m_Roll->Count);
        m_Head->SetText(std::move(text));
        const std::vector<ElementSettingId>& elements = m_Roll->Elements;
        const auto signs
            = PopulateChildWidgets(*m_Elements, *m_Element, elements.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < signs.size(); ++i)
            signs[i]->SetElement(elements[i]);
    }

    void OnShow(bool) override
    {
        if (!std::exchange(m_NeedsReveal, false))
            return;
        Service<IFlyOverManager>().EndHint(); // it would cover cards
        eng::detach(Reveal());
    }

    /// A tap chooses a card that is still turning; who was shooting a moment ago buys nothing by mistake.
    eng::Task<> Reveal()
    {
        constexpr double LastFlip = 0.26, Turned = 0.51, Stagger = 0.09;
        m_IsTurning = true;
        m_Offers->setTakesPointers(false);
        for (size_t i = 0; i < m_Widgets.size(); ++i)
            m_Widgets[i]->PlayRevealFlip(
                std::max(0.0, LastFlip - Stagger * static_cast<double>(m_Widgets.size() - 1 - i)));
        co_await Wait(Turned);
        m_IsTurning = false;
        m_Offers->setTakesPointers(true);
    }

    void ShowPrices()
    {
        m_TakeAllButton->SetProduct(m_Roll->TakeAllProduct);
        m_ReRollButton->SetUse({.Give = {this, &BasicBonusAbilityRollScreen::GiveOtherCards}});
        ItemList left;
        for (const auto& card : m_Widgets)
            if (!IsTaken(*card))
                left.emplace_back(ItemSettingsID(card->GetCard().GetGuid()));
        m_TakeAllButton->SetUse({.Give = {this, &BasicBonusAbilityRollScreen::GiveAll}, .Items = left});
        ShowCardPrices();
    }

    // --- what prices are paid for

    void GiveOtherCards() { m_Roll->SetRollAgain(m_Taken); }
    void GiveAll() { m_Roll->Picks = static_cast<int>(m_Widgets.size()); }
    void GiveExclusive() { m_Roll->ExclusiveCardProduct = {}; } // from now on it's free

    void ShowCardPrices()
    {
        constexpr double LookInterval = 1; // seconds: a video may have been loaded, or have gone
        m_CardPricesLookAt = eng::sinceStart() + LookInterval;
        m_ReRollButton->SetProduct(GetReRollProduct());
        for (const auto& card : m_Widgets)
            card->SetPrice(IsFree(*card) ? IPurchaseService::PriceLabel()
                                         : Service<IPurchaseService>().GetPriceLabel(ProductFor(*card)));
    }

    ShopProductSettingsId ProductFor(const BonusAbilityRollItemWidget& card) const
    {
        return card.GetCard()->IsExclusive ? m_Roll->ExclusiveCardProduct : ShopProductSettingsId();
    }
    bool IsFree(const BonusAbilityRollItemWidget& card) const { return ProductFor(card).IsEmpty(); }

    // --- choosing

    void Choose(BonusAbilityRollItemWidget* chosen)
    {
        m_Chosen = chosen;
        const bool costs = chosen && !IsFree(*chosen);
        m_BuyButton->SetProduct(costs ? ProductFor(*chosen) : ShopProductSettingsId());
        if (costs)
            m_BuyButton->SetUse({.Give = {this, &BasicBonusAbilityRollScreen::GiveExclusive},
                .Items = {{ItemSettingsID(chosen->GetCard().GetGuid())}}});
        ShowLine();
        m_TakeButton->object().setActive(!costs);
        m_TakeButton->setInteractable(chosen != nullptr);
        for (const auto& card : m_Widgets)
            card->SetSelected(card == chosen);
    }

    void ShowLine()
    {
        const auto* ledger = Services().Get<ICardLedger>(); // none outside of battles
        if (!ledger)
            return m_Line->SetText("");
        std::string text
            = m_Chosen ? Service<ICardForecast>().Describe(*m_Chosen->GetCard()) : ledger->GetNews();
        if (m_Chosen && text.empty())
            text = ledger->GetOccasion(*m_Chosen->GetCard());
        m_Line->SetText(std::move(text));
    }

    void OnCardClicked(BonusAbilityRollItemWidget& card) override
    {
        if (!IsTaken(card))
            Choose(&card);
    }

    void HideButtons() override
    {
        m_TakeButton->object().setActive(false);
        m_BuyButton->SetProduct({});
        m_Offers->object().setActive(false);
    }

    void TakeChosen()
    {
        if (!m_Chosen || m_Roll->IsDecided())
            return;
        const eng::Handle<BonusAbilityRollItemWidget> chosen = m_Chosen;
        if (m_Roll->Picks > 1)
            Choose(nullptr);
        eng::detach(TakeCards({chosen}));
    }

    void TakeAll()
    {
        std::vector<eng::Handle<BonusAbilityRollItemWidget>> left = m_Widgets;
        std::erase_if(left, [this](const auto& card) { return IsTaken(*card); });
        eng::detach(TakeCards(left));
    }

    void OnReRollBought()
    {
        Messages::Publish(RollMessages::DICE_REROLLED);
        eng::detach(ReRoll());
    }

    eng::Task<> ReRoll()
    {
        constexpr double Turned = 0.55;
        const eng::Subscription blocked = Block();
        Choose(nullptr);
        const std::shared_ptr<BonusAbilityRollData> roll = m_Roll;
        co_await eng::until([roll] { return !roll->WantsNewCards(); }, eng::life(*this));
        const size_t count = std::min(m_Widgets.size(), roll->RolledItems.size());
        for (size_t i = 0; i < count; ++i)
            if (!IsTaken(*m_Widgets[i]))
                m_Widgets[i]->PlayRerollFlip(roll->RolledItems[i]);
        co_await Wait(Turned);
        m_TimeLeft = roll->AutoSelectTime;
        ShowTimeLeft();
        ShowPrices();
    }

    // --- players who take too long

    void OnUpdate(float, bool isTopScreen) override
    {
        if (m_Roll && !m_Roll->IsDecided() && m_Roll->Number != m_ShownNumber) {
            ShowCards(); // the run goes on with others
            StartOffer();
            eng::detach(Reveal());
        }
        if (m_Roll && eng::sinceStart() >= m_CardPricesLookAt)
            ShowCardPrices();
        const bool canChoose = isTopScreen && !m_IsTurning && !IsBlocked() && !eng::App::current().isPaused();
        if (m_TimeLeft <= 0 || !canChoose || m_Roll->IsDecided())
            return;
        m_TimeLeft -= eng::realFrameTime();
        ShowTimeLeft();
        if (m_TimeLeft > 0)
            return;
        if (!m_Chosen || !IsFree(*m_Chosen))
            Choose(PickByChance());
        TakeChosen();
    }

    void ShowTimeLeft() const
    {
        if (m_Roll->AutoSelectTime <= 0)
            return;
        m_TimeCountDown->SetText(
            m_TimeText.GetTranslationFormatted(std::max(0, eng::nearestInt(m_TimeLeft))));
        m_TimeCountDownProgress->SetProgress(m_TimeLeft / m_Roll->AutoSelectTime);
    }

    /// One that costs nothing; only without any of those another one.
    BonusAbilityRollItemWidget* PickByChance() const
    {
        std::vector<eng::Handle<BonusAbilityRollItemWidget>> cards = m_Widgets;
        std::erase_if(cards, [this](const auto& card) { return IsTaken(*card); });
        eng::sharedRandom().shuffle(cards);
        const auto free = std::ranges::find_if(cards, [this](const auto& card) { return IsFree(*card); });
        return free == cards.end() ? cards.front().get() : free->get();
    }
};

} // namespace Corvane
