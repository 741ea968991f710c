#include "core/Lifecycle.h"
#include "device/IDebugService.h"
#include "device/debug/ResourceAnalyzer.h"
#include "engine/data/Files.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

namespace {

#ifdef NDEBUG
constexpr bool IsDevelopmentBuild = false;
#else
constexpr bool IsDevelopmentBuild = true;
#endif

} // namespace

/// A hidden button: 11 taps show or hide the frames a second, and write down what fills the memory. Players
/// don't have it.
class EnableDebugButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnableDebugButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    static constexpr int Taps = 11;
    int m_PushCount = 0;
    IDebugService* m_DebugService = nullptr;

    void Initialize(IContext& context) override
    {
        m_DebugService = context.Services().Get<IDebugService>();
        m_Button->object().setActive(IsDevelopmentBuild);
        m_Button->AddListener({this, &EnableDebugButtonWidget::EnableLogs});
    }
    void EnableLogs()
    {
        if (++m_PushCount % Taps != 0)
            return;
        if (m_DebugService)
            m_DebugService->ToggleFPSView();
        eng::logInfo("what fills the memory: " + eng::dataFiles().path() + "/" + ResourceAnalyzer::Analyze());
    }
};

} // namespace Corvane
