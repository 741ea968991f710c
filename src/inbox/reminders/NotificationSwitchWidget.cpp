/*
 * Keeps a toggle and the notification service in step: a flip goes to the service, and each update
 * copies the service's answer back to the toggle.
 */
#include "core/Lifecycle.h"
#include "engine/ui/Toggle.h"
#include "framework/IContext.h"
#include "inbox/IDeviceNotificationService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Lets players choose whether their device reminds them.
class NotificationSwitchWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(NotificationSwitchWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Toggle>, m_Switch);

    void Initialize(IContext&) override
    {
        m_Switch->changed.add({this, &NotificationSwitchWidget::ToggleNotificationState});
    }
    void OnUpdate(float, bool) override // the device may refuse
    {
        // The service has the last word, so a flip that it doesn't take up is undone here at the
        // next update.
        const bool isEnabled = Service<IDeviceNotificationService>().IsEnabled();
        if (m_Switch->isOn() != isEnabled)
            m_Switch->setSilently(isEnabled);
    }
    void ToggleNotificationState(bool enabled)
    {
        Service<IDeviceNotificationService>().SetNotificationState(enabled);
    }
};

} // namespace Corvane
