#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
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

    void Initialize(IContext& context) override
    {
        m_InventoryController = context.Services().Require<IInventoryController>();
    }
    void OnShow(bool) override
    {
        m_InventoryController->RegisterItemChange(m_Id, {this, &CurrencyCounterWidget::OnItemChange});
    }
    void OnHide(bool, bool) override
    {
        m_InventoryController->UnRegisterItemChange(m_Id, {this, &CurrencyCounterWidget::OnItemChange});
    }
    void OnItemChange(const ItemPointer&, ItemChangeStatus, int)
    {
        m_Count->SetText(FlyOverDamageFormatter::Format(m_InventoryController->GetItemsCountByID(m_Id)));
    }
};

} // namespace Corvane
