#include "abilities/loot/ClaimedReward.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Canvases.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/OfferBackdrop.h"
#include "offers/spending/SpendingRewardsService.h"
#include "shop/IShopService.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One share of a spending reward: what comes, and when.
class UniqueOfferStepWidget final : public ScreenWidget {
    DESCRIBED(UniqueOfferStepWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_WhenText);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_SimpleRewardSlot); // what each reward is a copy of
    FIELD(float, m_SlotSize) = 176;
    FIELD(float, m_FirstSlotSize) = 214; // of what comes at once
    FIELD(eng::Handle<eng::Object>, m_Plus); // between it and the one before
    FIELD(eng::Handle<eng::Object>, m_Next); // round the one to get now
    FIELD(eng::Handle<eng::Object>, m_Claimed);

public:
    struct Share {
        ItemList Rewards;
        std::string When;
        bool IsClaimed = false, ComesAtOnce = false;
    };
    void Show(const Share& share, bool isFirst, bool isNext)
    {
        const std::vector<ItemSlotWidget*> slots = PopulateChildWidgets(
            *m_Content, *m_SimpleRewardSlot, share.Rewards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i) {
            slots[i]->SetItem(share.Rewards[i]);
            eng::Rectangle::require(slots[i]->object())
                .setSize(eng::Vec2(share.ComesAtOnce ? m_FirstSlotSize : m_SlotSize));
        }
        m_WhenText->SetText(share.When);
        m_WhenText->object().setActive(!share.When.empty());
        m_WhenText->SetColor(isNext ? eng::rgb(0xFFC53A) : eng::rgb(0xC9B8DA));
        m_Plus->setActive(!isFirst);
        m_Next->setActive(isNext);
        m_Claimed->setActive(share.IsClaimed);
    }
};

/// Shows what purchases bring beside their goods. Its one button buys, claims, or leads to the shop.
class SpendingRewardScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(SpendingRewardScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<OfferBackdrop>, m_Backdrop);
    FIELD(eng::Handle<eng::Object>, m_CurrencyAmmountGroup);
    FIELD(eng::Handle<TextHandler>, m_CurrencyAmmountText);
    FIELD(eng::Handle<eng::Object>, m_TimeGroup);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Rectangle>, m_Content); // shrinks where its steps need more room
    FIELD(float, m_ContentWidth) = 0;
    FIELD(eng::Handle<UniqueOfferStepWidget>, m_StepTemplate); // what each step is a copy of
    FIELD(LocalizedTermId, m_AtOnceText);
    FIELD(LocalizedTermId, m_DayText);
    FIELD(eng::Handle<PayButtonWidget>, m_MainProduct); // that begins it, or the step that is due
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<GuiButton>, m_ShopButton); // the way to all that counts
    FIELD(eng::Handle<eng::Object>, m_WaitGroup); // until the next step opens
    FIELD(eng::Handle<TimerWidget>, m_WaitTimer);
    FIELD(eng::Handle<eng::Object>, m_OverGroup); // its time is up, and nothing was bought
    FIELD(eng::Handle<GuiButton>, m_InfoButton); // for those with rules that need more words
    UniqueOffersTypeSettingId m_OfferSettingId;
    bool m_IsOver = false; // as shown

    void Initialize(IContext&) override
    {
        m_ClaimButton->SetListener({this, &SpendingRewardScreen::OnClaim});
        m_ShopButton->SetListener({this, &SpendingRewardScreen::OnShop});
        m_InfoButton->SetListener({this, &SpendingRewardScreen::OnInfo});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_OfferSettingId = dataDelivery.Require<UniqueOfferToShow>()->Offer;
        m_Title->SetText(m_OfferSettingId->m_Title.GetTranslation());
        m_InfoButton->object().setActive(m_OfferSettingId->m_OfferInfo.HasValidTermId());
        return m_Backdrop->Show(m_OfferSettingId->m_Stage, m_OfferSettingId->m_Icon);
    }
    void OnShow(bool) override
    {
        Service<SpendingRewardsService>().UpdateLastSeenTime(m_OfferSettingId); // whichever way led here
        ShowClaimed(Context(), Service<SpendingRewardsService>().ClaimUnclaimedRewards(m_OfferSettingId),
            m_ClaimButton->object().position());
        Follow(SpendingRewardMessages::SPENDING_REWARD_CHANGED, {this, &SpendingRewardScreen::Refresh});
    }

    void OnUpdate(float, bool) override
    {
        const bool hasEnded = !m_IsOver && m_TimeGroup->isActive() && !m_TimerWidget->IsRunning();
        const bool isNextReady = m_WaitGroup->isActive() && !m_WaitTimer->IsRunning();
        if (hasEnded || isNextReady)
            Refresh();
    }

    void Refresh()
    {
        const UniqueOfferData* data = Service<SpendingRewardsService>().GetOfferData(m_OfferSettingId);
        if (!data)
            return eng::detach(Service<ISceneryService>().Close(m_OfferSettingId->m_ScenerySettingId));
        const LocalizedTermId& later = m_OfferSettingId->m_OfferDescriptionGracePeriod;
        const bool isLater = m_OfferSettingId->IsInGracePeriod(*data) && later.HasValidTermId();
        m_Description->SetText((isLater ? later : m_OfferSettingId->m_OfferDescription).GetTranslation());
        const eng::DateTime end = m_OfferSettingId->GetEndTime(*data);
        m_IsOver = end <= Service<ITimeService>().Now(); // perhaps a reward waits
        m_TimeGroup->setActive(!m_IsOver && end != eng::DateTime::max());
        m_TimerWidget->SetEndTime(end);
        const std::string progress = m_OfferSettingId->GetProgressText(*data);
        m_CurrencyAmmountGroup->setActive(!progress.empty());
        m_CurrencyAmmountText->SetText(progress);
        ShowShares(*data);
        ShowButton(*data);
    }

    void ShowShares(const UniqueOfferData& data)
    {
        using Share = UniqueOfferStepWidget::Share;
        std::vector<Share> shares;
        if (ItemList first = m_OfferSettingId->GetFirstRewards(); !first.empty())
            shares.push_back({std::move(first), m_AtOnceText.GetTranslation(),
                m_OfferSettingId->GetWantedProduct(data).IsEmpty(), true});
        const size_t count
            = m_OfferSettingId->AreStepsShown(Context()) ? m_OfferSettingId->GetStepCount(data) : 0;
        for (size_t step = 0; step < count; ++step) {
            const int goal = m_OfferSettingId->GetStepGoal(data, step);
            shares.push_back({m_OfferSettingId->GetStepRewards(data, step),
                goal > 0        ? std::to_string(goal)
                    : count > 1 ? m_DayText.GetTranslationFormatted(step + 1)
                                : "",
                data.m_Claimed.IsClaimed(step)});
        }
        const std::vector<UniqueOfferStepWidget*> steps = PopulateChildWidgets(
            m_Content->object(), *m_StepTemplate, shares.size(), Widgets(), Surplus::Hide);
        const auto next = std::ranges::find(shares, false, &Share::IsClaimed);
        for (size_t i = 0; i < steps.size(); ++i)
            steps[i]->Show(shares[i], i == 0, shares.size() > 1 && &shares[i] == std::to_address(next));
        eng::Canvases::current().layoutNow(m_Content.get());
        m_Content->object().setLocalScale(eng::Vec3(std::min(1.f, m_ContentWidth / m_Content->size().x)));
    }

    void ShowButton(const UniqueOfferData& data)
    {
        const std::optional<size_t> ready = FindReadyStep(data);
        const ShopProductSettingsId product = ready ? m_OfferSettingId->GetStepProduct(data, *ready)
            : m_IsOver || m_OfferSettingId->IsAllClaimed(data) ? ShopProductSettingsId()
                                                               : m_OfferSettingId->GetWantedProduct(data);
        const eng::DateTime next = m_OfferSettingId->GetNextStepTime(data);
        const bool waits = !ready && next > Service<ITimeService>().Now();
        m_OverGroup->setActive(m_IsOver && !ready && !waits);
        m_MainProduct->SetProduct(product);
        m_ClaimButton->object().setActive(ready && product.IsEmpty());
        m_WaitGroup->setActive(waits);
        m_WaitTimer->SetEndTime(next);
        m_ShopButton->object().setActive(!m_IsOver && !ready && !waits && product.IsEmpty()
            && m_OfferSettingId->CountsShopPurchases() && !m_OfferSettingId->IsAllClaimed(data));
    }
    std::optional<size_t> FindReadyStep(const UniqueOfferData& data) const
    {
        const eng::DateTime now = Service<ITimeService>().Now();
        for (size_t step = 0; step < m_OfferSettingId->GetStepCount(data); ++step)
            if (m_OfferSettingId->GetStepState(data, step, now) == RewardState::ReadyToClaim)
                return step;
        return {};
    }

    void OnClaim()
    {
        auto& rewards = Service<SpendingRewardsService>();
        const UniqueOfferData* data = rewards.GetOfferData(m_OfferSettingId);
        if (const std::optional<size_t> step = data ? FindReadyStep(*data) : std::nullopt)
            ShowClaimed(
                Context(), rewards.ClaimReward(m_OfferSettingId, *step), m_ClaimButton->object().position());
        Messages::Publish(SpendingRewardMessages::SPENDING_REWARD_CHANGED);
    }
    void OnShop() { Service<IShopService>().OpenShop(ShopVisit::For(m_OfferSettingId->GetShopProduct())); }
    void OnInfo()
    {
        Service<ISceneryService>().Show(Settings<GameScenerySettingCollection>().InfoScreen,
            {InfoScreenData(m_OfferSettingId->m_OfferInfo)});
    }
};

} // namespace Corvane
