#include "framework/IContext.h"
#include "shop/IStoreWrapper.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Brings back what the player has bought for good on another device.
class RestorePurchasesWidget final : public ActionButtonWidget {
    DESCRIBED(RestorePurchasesWidget, ActionButtonWidget)

    void Initialize(IContext& context) override
    {
        ActionButtonWidget::Initialize(context);
        object().setActive(Service<IStoreWrapper>().CanRestoreTransactionsManually());
    }
    eng::Task<> Act() override
    {
        Service<IStoreWrapper>().RestoreTransactions();
        return eng::finished();
    }
};

} // namespace Corvane
