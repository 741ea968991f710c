#include "abilities/loot/ClaimedReward.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "offers/passes/DailyRewardPassService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// One reward of a day.
class DailyRewardPassRewardWidget final : public ScreenWidget {
    DESCRIBED(DailyRewardPassRewardWidget, ScreenWidget)
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot); // the first of it
    FIELD(eng::Handle<eng::Object>, m_MoreGroup); // and there is more
    FIELD(eng::Handle<eng::Object>, m_LockGroup); // the player lacks what opens its column
    FIELD(eng::Handle<eng::Object>, m_ClaimGroup);

public:
    void Show(size_t tier, size_t slot)
    {
        const DailyRewardPassTier& day = Settings<DailyRewardPassSetting>().m_Tiers[tier];
        const ItemList rewards = slot < day.RewardSlots.size() ? day.RewardSlots[slot].Rewards : ItemList();
        object().setActive(!rewards.empty());
        if (rewards.empty())
            return;
        const auto& pass = Service<DailyRewardPassService>();
        m_Slot->SetItem(rewards.front());
        m_MoreGroup->setActive(rewards.size() > 1);
        m_LockGroup->setActive(!pass.HasPaidReward(slot));
        m_ClaimGroup->setActive(pass.GetSlotState(tier, slot) == RewardState::Claimed);
    }
};

/// One day.
class DailyRewardPassWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DailyRewardPassWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_TierNumberText);
    FIELD(LocalizedTermId, m_TierNumberFormat); // {0}: the day
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // in its place, for a day that was missed
    FIELD(eng::Handle<eng::Object>, m_NotAvailableGroup);
    FIELD(eng::Handle<eng::Object>, m_SignedGroup);
    FIELD(std::vector<eng::Handle<DailyRewardPassRewardWidget>>, RewardSlots);
    size_t m_TierIndex = 0;

public:
    void Show(size_t tier)
    {
        using enum DailyRewardPassTierState;
        m_TierIndex = tier;
        m_TierNumberText->SetText(m_TierNumberFormat.GetTranslationFormatted(tier + 1));
        const DailyRewardPassTierState state = Service<DailyRewardPassService>().GetTierState(tier);
        m_ClaimButton->object().setActive(state == SignIn || state == Claim);
        m_BuyButton->SetPrice(state == Buy ? Settings<DailyRewardPassSetting>().m_Tiers[tier].UnlockPrice
                                           : InventoryItemCreateData(),
            m_TierNumberText->GetText(), {this, &DailyRewardPassWidget::Take});
        m_NotAvailableGroup->setActive(state == NotAvailable);
        m_SignedGroup->setActive(state == Signed);
        for (size_t slot = 0; slot < RewardSlots.size(); ++slot)
            RewardSlots[slot]->Show(tier, slot);
    }

    void MakeLarge(float height)
    {
        constexpr float Larger = 1.5f;
        eng::Rectangle::require(object()).setSize(eng::Axis::Vertical, height);
        for (const eng::Handle<DailyRewardPassRewardWidget>& slot : RewardSlots)
            slot->object().setLocalScale(eng::Vec3(Larger));
    }

private:
    void Initialize(IContext&) override { m_ClaimButton->SetListener({this, &DailyRewardPassWidget::Take}); }
    void Take()
    {
        const RewardInfo reward = Service<DailyRewardPassService>().TakeTier(m_TierIndex);
        ShowClaimed(Context(), reward, object().position());
    }
};

/// The days of the pass.
class DailyRewardPassScreen final : public SimpleScreen {
    DESCRIBED(DailyRewardPassScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<DailyRewardPassWidget>, m_RowTemplate); // what each day is a copy of
    FIELD(float, m_LastRowHeight) = 0; // its things are larger by as much
    FIELD(eng::Handle<TimerWidget>, m_EndTimer);
    FIELD(eng::Handle<PayButtonWidget>, m_Product); // that opens the first column which is closed

    void OnShow(bool) override
    {
        Follow(Service<DailyRewardPassService>().Changed, {this, &DailyRewardPassScreen::Refresh});
        Follow(InventoryMessages::ITEM_CHANGE, {this, &DailyRewardPassScreen::Refresh});
    }
    void Refresh()
    {
        const auto& settings = Settings<DailyRewardPassSetting>();
        const auto& pass = Service<DailyRewardPassService>();
        const std::vector<DailyRewardPassWidget*> rows = PopulateChildWidgets(
            *m_Content, *m_RowTemplate, settings.m_Tiers.size(), Widgets(), Surplus::Hide);
        for (size_t tier = 0; tier < rows.size(); ++tier)
            rows[tier]->Show(tier);
        if (!rows.empty())
            rows.back()->MakeLarge(m_LastRowHeight);
        m_EndTimer->SetEndTime(pass.GetEndTime());
        ShopProductSettingsId product;
        for (size_t slot = settings.m_PaidRewards.size(); slot-- > 0;)
            if (!pass.HasPaidReward(slot))
                product = settings.m_PaidRewards[slot].Product;
        m_Product->SetProduct(product);
    }
};

class ConditionDailyRewardPass final : public Condition {
    DESCRIBED(ConditionDailyRewardPass, Condition)
    FIELD(bool, m_ForReward) = false; // something is to be had today

    bool Holds(const IContext& context) const override
    {
        return m_ForReward ? context.Service<DailyRewardPassService>().IsRewardReadyToClaim()
                           : context.Service<DailyRewardPassService>().IsActive();
    }
};

} // namespace Corvane
