#include "framework/IContext.h"
#include "offers/IVipSystemService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Leads from a page that praises the gold pass to where it is sold. Who comes back with it doesn't see the
/// page again.
class OpenVipSceneryAndCloseThisWidget final : public ActionButtonWidget {
    DESCRIBED(OpenVipSceneryAndCloseThisWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);

    eng::Task<> Act() override
    {
        if (!m_Scenery.IsValid(Report::Silent))
            co_return;
        auto& sceneries = Service<ISceneryService>(); // this widget may be gone when the player comes back
        const auto& passes = Service<IVipSystemService>();
        const ScenerySettingId page = sceneries.GetTopScenery();
        co_await sceneries.Show(m_Scenery).WaitForHide();
        if (passes.IsGoldActive())
            co_await sceneries.Close(page);
    }
};

} // namespace Corvane
