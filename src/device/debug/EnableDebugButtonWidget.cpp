#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A hidden button, for devices without a keyboard: 11 taps open the developers' console. Players don't have
/// it.
class EnableDebugButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnableDebugButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    static constexpr int Taps = 11;
    int m_PushCount = 0;
    IDebugService* m_DebugService = nullptr;

    void Initialize(IContext& context) override
    {
        m_DebugService = context.Services().Get<IDebugService>();
        m_Button->object().setActive(m_DebugService && IDebugService::IsForDevelopers);
        m_Button->AddListener({this, &EnableDebugButtonWidget::EnableLogs});
    }
    void EnableLogs()
    {
        if (++m_PushCount % Taps == 0)
            m_DebugService->ShowScreen();
    }
};

} // namespace Corvane
