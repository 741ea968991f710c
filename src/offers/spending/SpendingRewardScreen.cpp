#include "core/ui/TextHandler.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/ClaimedReward.h"
#include "offers/spending/SpendingRewardsService.h"
#include "shop/IShopService.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One step of a spending reward.
class UniqueOfferStepWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(UniqueOfferStepWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_DayNumberText);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_SimpleRewardSlot); // what each reward is a copy of
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // in its place, for steps that have a price
    FIELD(eng::Handle<eng::Object>, m_Locked);
    FIELD(eng::Handle<TimerWidget>, m_LockedTimer); // on the next step, until it opens
    FIELD(eng::Handle<eng::Object>, m_Claimed);
    UniqueOffersTypeSettingId m_Offer;
    size_t m_Step = 0;

public:
    /// Answers whether it is locked.
    bool Show(const UniqueOffersTypeSettingId& offer, const UniqueOfferData& data, size_t step)
    {
        m_Offer = offer;
        m_Step = step;
        m_DayNumberText->SetText(offer->GetStepCount(data) > 1 ? std::to_string(step + 1) : "");
        const ItemList rewards = offer->GetStepRewards(data, step);
        const std::vector<ItemSlotWidget*> slots
            = PopulateChildWidgets(*m_Content, *m_SimpleRewardSlot, rewards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetItem(rewards[i]);
        const RewardState state = offer->GetStepState(data, step, Service<ITimeService>().Now());
        const ShopProductSettingsId product = offer->GetStepProduct(data, step);
        const bool isReady = state == RewardState::ReadyToClaim;
        m_ClaimButton->object().setActive(isReady && product.IsEmpty());
        m_BuyButton->SetProduct(isReady ? product : ShopProductSettingsId());
        m_Locked->setActive(state == RewardState::Locked);
        m_Claimed->setActive(state == RewardState::Claimed);
        m_LockedTimer->SetEndTime(eng::DateTime::min());
        return state == RewardState::Locked;
    }
    void ShowOpeningTime(eng::DateTime time) const { m_LockedTimer->SetEndTime(time); }

private:
    void Initialize(IContext&) override
    {
        m_ClaimButton->SetListener({this, &UniqueOfferStepWidget::OnClaim});
    }
    void OnClaim()
    {
        ShowClaimed(
            Context(), Service<SpendingRewardsService>().ClaimReward(m_Offer, m_Step), object().position());
        Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
    }
};

/// Shows what purchases bring beside their goods.
class SpendingRewardScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(SpendingRewardScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_CurrencyAmmountText);
    FIELD(eng::Handle<eng::Object>, m_TimeGroup);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Rectangle>, m_Panel); // as high as its steps need it
    FIELD(float, m_PanelHeight) = 0; // without them
    FIELD(float, m_StepHeight) = 0; // with the gap to the next
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<UniqueOfferStepWidget>, m_StepTemplate); // what each step is a copy of
    FIELD(eng::Handle<PayButtonWidget>, m_MainProduct); // that begins it ...
    FIELD(eng::Handle<GuiButton>, m_ShopButton); // ... or the way to all that counts
    UniqueOffersTypeSettingId m_OfferSettingId;

    void Initialize(IContext&) override { m_ShopButton->SetListener({this, &SpendingRewardScreen::OnShop}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_OfferSettingId = dataDelivery.Require<UniqueOfferToShow>()->Offer;
        m_Title->SetText(m_OfferSettingId->m_Title.GetTranslation());
        m_Description->SetText(m_OfferSettingId->m_OfferDescription.GetTranslation());
        return eng::finished();
    }
    void OnShow(bool) override
    {
        ShowClaimed(Context(), Service<SpendingRewardsService>().ClaimUnclaimedRewards(m_OfferSettingId));
        Follow(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {this, &SpendingRewardScreen::Refresh});
    }

    void Refresh()
    {
        const UniqueOfferData* data = Service<SpendingRewardsService>().GetOfferData(m_OfferSettingId);
        if (!data)
            return eng::detach(Service<ISceneryService>().Close(m_OfferSettingId->m_ScenerySettingId));
        const eng::DateTime end = m_OfferSettingId->GetEndTime(*data);
        const bool isOver = end <= Service<ITimeService>().Now(); // its reward waits
        m_TimeGroup->setActive(!isOver && end != eng::DateTime::max());
        m_TimerWidget->SetEndTime(end);
        m_CurrencyAmmountText->SetText(m_OfferSettingId->GetProgressText(*data));
        const std::vector<UniqueOfferStepWidget*> steps = PopulateChildWidgets(
            *m_Content, *m_StepTemplate, m_OfferSettingId->GetStepCount(*data), Widgets(), Surplus::Hide);
        bool isNextKnown = false;
        for (size_t i = 0; i < steps.size(); ++i)
            if (steps[i]->Show(m_OfferSettingId, *data, i) && !std::exchange(isNextKnown, true))
                steps[i]->ShowOpeningTime(m_OfferSettingId->GetNextStepTime(*data));
        m_Panel->setSize(
            eng::Axis::Vertical, m_PanelHeight + m_StepHeight * static_cast<float>(steps.size()));
        const ShopProductSettingsId product = m_OfferSettingId->GetWantedProduct(*data);
        m_MainProduct->SetProduct(product);
        m_ShopButton->object().setActive(product.IsEmpty() && m_OfferSettingId->CountsAllPurchases()
            && !m_OfferSettingId->IsAllClaimed(*data));
    }

    void OnShop() { Service<IShopService>().OpenShop(ShopVisit()); }
};

} // namespace Corvane
