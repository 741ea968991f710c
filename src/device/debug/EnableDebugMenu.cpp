#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Opens the developers' console. Players don't see this button.
class EnableDebugMenu final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnableDebugMenu, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    IDebugService* m_DebugService = nullptr;

    void Initialize(IContext& context) override
    {
        m_DebugService = context.Services().Get<IDebugService>();
        m_Button->object().setActive(m_DebugService && IDebugService::IsForDevelopers);
        m_Button->AddListener({this, &EnableDebugMenu::ShowDebugMenu});
    }
    void ShowDebugMenu() { m_DebugService->ShowScreen(); }
};

} // namespace Corvane
