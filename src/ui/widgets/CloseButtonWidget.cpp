#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Closes the scenery that is on top.
class CloseButtonWidget final : public ActionButtonWidget {
    DESCRIBED(CloseButtonWidget, ActionButtonWidget)

    eng::Task<> Act() override { return Service<ISceneryService>().CloseTopScenery(); }
};

} // namespace Corvane
