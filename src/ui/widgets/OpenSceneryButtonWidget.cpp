#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Shows a scenery.
class OpenSceneryButtonWidget final : public ActionButtonWidget {
    DESCRIBED(OpenSceneryButtonWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);
    ISceneryService* m_SceneryService = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
    }
    eng::Task<> Act() override
    {
        if (m_Scenery.IsValid(Report::Silent))
            co_await m_SceneryService->Show(m_Scenery).WaitForShow();
    }
};

/// Closes whatever was opened above a scenery.
class CloseUntilSceneryButtonWidget final : public ActionButtonWidget {
    DESCRIBED(CloseUntilSceneryButtonWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);
    ISceneryService* m_SceneryService = nullptr;

    void OnInitialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
    }
    eng::Task<> Act() override
    {
        if (!m_Scenery.IsValid(Report::Silent))
            return eng::finished();
        return m_SceneryService->CloseUntil(m_Scenery, ISceneryService::Included::No);
    }
};

} // namespace Corvane
