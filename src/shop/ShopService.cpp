#include "core/Lifecycle.h"
#include "framework/Condition.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

class ShopService final : public IShopService, public ISlowUpdate, public UsesContext {
    void OnSlowUpdate(float) override { m_ShopOpened = IsShopOpened(); }
    bool IsShopOpened() const override
    {
        return m_ShopOpened || IsTrue(Settings<ShopCommonSetting>().ShopUnlockedCondition.get(), Context());
    }

    void OpenShop(const ShopVisit& visit) override
    {
        if (!m_ShowInProgress && IsShopOpened())
            eng::detach(Open(visit));
    }

    eng::Task<> Open(ShopVisit visit)
    {
        m_ShowInProgress = true;
        const eng::Subscription untilItIsOver([this] { m_ShowInProgress = false; });
        co_await Show(visit);
        if (visit.BuysAtOnce)
            co_await BuyFlow(visit.Item.IsEmpty()
                    ? visit.Product
                    : Settings<ShopCommonSetting>().GetSuggestedProduct(visit.Item));
    }

    eng::Task<> Show(ShopVisit visit)
    {
        const eng::Subscription blocked = Service<IInputBlockingService>().Block();
        const ScenerySettingId special = visit.BuysAtOnce
            ? ScenerySettingId()
            : Settings<ShopCommonSetting>().GetSuggestedScenery(visit.Item);
        const ScenerySettingId scenery
            = special.IsEmpty() ? Settings<ShopCommonSetting>().ShopScenery : special;
        auto& sceneries = Service<ISceneryService>();
        if (sceneries.GetTopScenery() == scenery) // who is there already is only led to other goods
            co_await sceneries.CloseUntil(scenery, ISceneryService::Included::No, {visit});
        else
            co_await sceneries.Show(scenery, {visit}).WaitForShow();
    }

    eng::Task<> BuyFlow(ShopProductSettingsId product)
    {
        if (!product.IsEmpty()
            && co_await Service<IPurchaseService>().BuyShopProduct(product) == PurchaseStatus::Success)
            eng::detach(Service<ISceneryService>().Close(Settings<ShopCommonSetting>().ShopScenery));
    }

    bool m_ShowInProgress = false; // until a purchase that it began with has ended
    bool m_ShopOpened = false;
};

const RegisterService<ShopService> Registered;

} // namespace
} // namespace Corvane
