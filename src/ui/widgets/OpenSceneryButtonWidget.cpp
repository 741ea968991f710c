#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Shows a scenery.
class OpenSceneryButtonWidget final : public ActionButtonWidget {
    DESCRIBED(OpenSceneryButtonWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);

    eng::Task<> Act() override
    {
        if (m_Scenery.IsValid(Report::Silent))
            co_await Service<ISceneryService>().Show(m_Scenery).WaitForShow();
    }
};

/// Closes whatever was opened above a scenery.
class CloseUntilSceneryButtonWidget final : public ActionButtonWidget {
    DESCRIBED(CloseUntilSceneryButtonWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);

    eng::Task<> Act() override
    {
        if (!m_Scenery.IsValid(Report::Silent))
            return eng::finished();
        return Service<ISceneryService>().CloseUntil(m_Scenery, ISceneryService::Included::No);
    }
};

} // namespace Corvane
