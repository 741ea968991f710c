#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/IInventoryController.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How much the player has of one currency, kept up to date while it is shown.
class CurrencyCounterWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CurrencyCounterWidget, ScreenWidget)
    FIELD(ItemSettingsID, m_Id);
    FIELD(eng::Handle<TextHandler>, m_Count);
    IInventoryController* m_InventoryController = nullptr;
    CurrencyFlyoverService* m_CurrencyFlyoverService = nullptr;

    void Initialize(IContext& context) override
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_CurrencyFlyoverService = context.Services().Require<CurrencyFlyoverService>();
    }
    void OnShow(bool) override
    {
        m_CurrencyFlyoverService->AddTarget(m_Id, object());
        Follow(m_CurrencyFlyoverService->Changed, {this, &CurrencyCounterWidget::Refresh});
        Follow(InventoryMessages::ITEM_CHANGE, {this, &CurrencyCounterWidget::Refresh});
    }
    void OnHide(bool, bool) override { m_CurrencyFlyoverService->RemoveTarget(object()); }
    void Refresh()
    {
        const int arrived
            = m_InventoryController->GetItemsCountByID(m_Id) - m_CurrencyFlyoverService->GetFlying(object());
        m_Count->SetText(FlyOverDamageFormatter::Format(std::max(0, arrived)));
    }
};

} // namespace Corvane
