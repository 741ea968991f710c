#include "core/Lifecycle.h"
#include "framework/Condition.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopScreen.h"
#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

class ShopService final : public IShopService, public IInitializeWithContext, public IStarteableWithContext {
    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_PurchaseService = context.Services().Require<IPurchaseService>();
        m_InputBlockingService = context.Services().Require<IInputBlockingService>();
    }
    void OnStart(IContext& context) override
    {
        m_ShopCommonSetting = context.Settings().Require<ShopCommonSetting>();
    }

    bool IsShopOpened() override
    {
        m_ShopOpened = m_ShopOpened || IsTrue(m_ShopCommonSetting->ShopUnlockedCondition.get(), *m_Context);
        return m_ShopOpened;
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
            co_await BuyFlow(
                visit.Item.IsEmpty() ? visit.Product : m_ShopCommonSetting->GetSuggestedProduct(visit.Item));
    }

    eng::Task<> Show(ShopVisit visit)
    {
        const eng::Subscription blocked = m_InputBlockingService->Block();
        const ScenerySettingId special
            = visit.BuysAtOnce ? ScenerySettingId() : m_ShopCommonSetting->GetSuggestedScenery(visit.Item);
        const ScenerySettingId scenery = special.IsEmpty() ? m_ShopCommonSetting->ShopScenery : special;
        if (m_SceneryService->GetTopScenery() != scenery)
            co_await m_SceneryService->Show(scenery, {visit}).WaitForShow();
        else if (auto* screen = dynamic_cast<IShopScreen*>(m_SceneryService->GetTopScreen()))
            screen->ShowShopSetup(visit); // one that is open gets no data
    }

    eng::Task<> BuyFlow(ShopProductSettingsId product)
    {
        if (!product.IsEmpty()
            && co_await m_PurchaseService->BuyShopProduct(product) == PurchaseStatus::Success)
            eng::detach(m_SceneryService->Close(m_ShopCommonSetting->ShopScenery));
    }

    IContext* m_Context = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    IPurchaseService* m_PurchaseService = nullptr;
    IInputBlockingService* m_InputBlockingService = nullptr;
    const ShopCommonSetting* m_ShopCommonSetting = nullptr;
    bool m_ShowInProgress = false; // until a purchase that it began with has ended
    bool m_ShopOpened = false;
};

const RegisterService<ShopService> Registered;

} // namespace
} // namespace Corvane
