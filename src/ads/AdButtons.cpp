#include "abilities/loot/ClaimedReward.h"
#include "ads/AdvertisementSettings.h"
#include "ads/IAdvertisementService.h"
#include "engine/tasks/Time.h"
#include "engine/tasks/Wait.h"
#include "framework/commands/ICommandService.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/SceneryCover.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {
namespace {

/// Leads to something of others, if there is anything when its screen opens. It rests for a moment then:
/// nobody should get there by a tap that was meant for something else.
class OfferButton : public ActionButtonWidget {
    DESCRIBED(OfferButton, ActionButtonWidget)
    FIELD(float, m_CountdownTimeSeconds) = 1;

protected:
    virtual bool IsAvailable() const = 0;
    virtual eng::Task<> Watch() = 0;
    void OnShow(bool) override
    {
        m_Button->setInteractable(false);
        m_NextLook = eng::sinceStart() + m_CountdownTimeSeconds;
    }

private:
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        object().setActive(IsAvailable()); // later it would push others aside
        return eng::finished();
    }
    void OnUpdate(float, bool) override
    {
        if (m_IsBusy || eng::sinceStart() < m_NextLook)
            return;
        m_NextLook = eng::sinceStart() + 1;
        m_Button->setInteractable(IsAvailable());
    }
    eng::Task<> Act() final
    {
        m_IsBusy = true;
        return Watch();
    }
    void OnRested() override { m_IsBusy = false; } // the next look tells whether there is another one

    double m_NextLook = 0; // real time
    bool m_IsBusy = false;
};

} // namespace

/// A video for a reward.
class AdvertisementButton final : public OfferButton {
    DESCRIBED(AdvertisementButton, OfferButton)
    FIELD(AdvertisementActionSettingId, m_AdsAction);
    FIELD(ItemList, m_Rewards);

    bool IsAvailable() const override
    {
        return Service<IAdvertisementService>().IsVideoAvailable(m_AdsAction);
    }
    void OnShow(bool isOnTop) override
    {
        OfferButton::OnShow(isOnTop);
        if (object().isActive() && IsAvailable())
            Service<IAdvertisementService>().TellOpportunity(m_AdsAction);
    }
    eng::Task<> Watch() override
    {
        IContext& context = Context(); // the player may leave the screen
        const AdvertisementActionSettingId action = m_AdsAction;
        const ItemList rewards = m_Rewards;
        const eng::Vec3 place = object().position();
        // A provider may take seconds to open its video, and nothing can be tapped meanwhile.
        eng::Subscription waiting = co_await ShowCover(context.Service<ISceneryService>(),
            action->ShowWaitScenery ? context.Settings<AdvertisementCommonSetting>().WaitForAdScenery
                                    : ScenerySettingId());
        const bool hasSeen = co_await context.Service<IAdvertisementService>().Show(action);
        waiting.end();
        if (hasSeen)
            ShowClaimed(context,
                context.Service<IInventoryController>().ClaimReward(rewards, {"ads", "video"}), place);
    }
};

/// The wall of offers. What it pays is handed over when the player is back from it; what comes later waits
/// at the hub.
class OfferWallButton final : public OfferButton {
    DESCRIBED(OfferWallButton, OfferButton)
    FIELD(OfferWallActionSettingId, m_Action);
    FIELD(CommandEventId, m_PaidEvent);
    FIELD(float, m_Patience) = 10; // real seconds until the provider has paid

    bool IsAvailable() const override
    {
        return Service<IAdvertisementService>().IsOfferWallAvailable(m_Action);
    }
    eng::Task<> Watch() override
    {
        const eng::Handle<OfferWallButton> self(this);
        const auto& data = UserData<AdvertisementUserData>();
        if (!co_await Service<IAdvertisementService>().ShowOfferWall(m_Action))
            co_return;
        const double end = eng::sinceStart() + static_cast<double>(m_Patience);
        co_await eng::until(
            [self, &data, end] { return !self || data.GetOfferWallOwed() > 0 || eng::sinceStart() >= end; });
        if (self && object().isActive())
            co_await Service<ICommandService>().TryExecuteFirstCommand(m_PaidEvent);
    }
};

/// Looks for what offers have paid meanwhile, whenever its screen comes up.
class AdvertisementEventWidget final : public ScreenWidget {
    DESCRIBED(AdvertisementEventWidget, ScreenWidget)
    void OnShow(bool isOnTop) override
    {
        if (isOnTop)
            Service<IAdvertisementService>().OfferWallCheckRewards();
    }
};

} // namespace Corvane
