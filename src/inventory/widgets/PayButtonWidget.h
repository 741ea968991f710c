#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "inventory/IInventoryController.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A button that takes its price from what the player has. It rests while that isn't enough.
class PayButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PayButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_PriceIcon);
    FIELD(eng::Handle<TextHandler>, m_PriceText);

public:
    /// An empty price hides the button. Analytics hears of the source.
    void SetPrice(const InventoryItemCreateData& price, const InventorySource& source);
    eng::Notice<> Paid;

    void Initialize(IContext& context) override;

private:
    void OnClicked();

    IInventoryController* m_InventoryController = nullptr;
    InventoryItemCreateData m_Price;
    InventorySource m_Source;
};

} // namespace Corvane
