#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Closes the scenery that is on top.
class CloseButtonWidget final : public ActionButtonWidget {
    DESCRIBED(CloseButtonWidget, ActionButtonWidget)
    ISceneryService* m_SceneryService = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
    }
    eng::Task<> Act() override { return m_SceneryService->CloseTopScenery(); }
};

} // namespace Corvane
