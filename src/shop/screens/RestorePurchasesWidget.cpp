#include "framework/IContext.h"
#include "shop/IStoreWrapper.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Brings back what the player has bought for good on another device.
class RestorePurchasesWidget final : public ActionButtonWidget {
    DESCRIBED(RestorePurchasesWidget, ActionButtonWidget)
    IStoreWrapper* m_StoreWrapper = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_StoreWrapper = context.Services().Require<IStoreWrapper>();
    }
    eng::Task<> Act() override
    {
        m_StoreWrapper->RestoreTransactions();
        return eng::finished();
    }
};

} // namespace Corvane
