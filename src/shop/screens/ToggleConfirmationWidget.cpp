#include "core/Lifecycle.h"
#include "engine/ui/Toggle.h"
#include "framework/IContext.h"
#include "shop/ShopUserData.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Whether the player wants to be asked before each purchase.
class ToggleConfirmationWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ToggleConfirmationWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Toggle>, m_ShowConfirmation);

    void Initialize(IContext&) override
    {
        m_ShowConfirmation->changed.add({this, &ToggleConfirmationWidget::OnChanged});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ShowConfirmation->setSilently(UserData<ShopUserData>().IsShowConfirmationEnabled());
        return eng::finished();
    }
    void OnChanged(bool isOn)
    {
        UserData<ShopUserData>().SetConfirmation(isOn);
        UserData<ShopUserData>().Save();
    }
};

} // namespace Corvane
