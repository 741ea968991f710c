#include "cloud/links/DeepLinkActionSetting.h"
#include "framework/Condition.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

struct DeepLinkAction {
    DESCRIBED(DeepLinkAction)
    FIELD(std::unique_ptr<Condition>, m_Condition, eng::storedAs("Condition")); // none: it always holds
    FIELD(ScenerySettingId, SceneryId);
    FIELD(std::vector<ScenerySettingId>, SceneriesUnderId); // the way back, the nearest first

    bool IsPossible(IContext& context) const
    {
        if (!m_Condition)
            return SceneryId.IsValid();
        m_Condition->SetContexts(context);
        m_Condition->Prepare();
        return m_Condition->IsTrue();
    }
};

/// Shows a scenery: that of the first action whose condition holds.
class DeepLinkShowSceneryActionSetting final : public DeepLinkActionSetting {
    DESCRIBED(DeepLinkShowSceneryActionSetting, DeepLinkActionSetting)
    FIELD(DeepLinkAction, m_MainAction);
    FIELD(std::vector<DeepLinkAction>, m_FallbackActions);

    eng::Task<> Execute(IContext& context) const override
    {
        const eng::Subscription noInput = context.Service<IInputBlockingService>().Block();
        const DeepLinkAction* action = m_MainAction.IsPossible(context) ? &m_MainAction : nullptr;
        for (size_t i = 0; i < m_FallbackActions.size() && !action; ++i)
            if (m_FallbackActions[i].IsPossible(context))
                action = &m_FallbackActions[i];
        if (!action)
            co_return;
        auto& sceneries = context.Service<ISceneryService>();
        co_await sceneries.Show(action->SceneryId).WaitForShow();
        for (size_t i = action->SceneriesUnderId.size(); i-- > 0;)
            co_await sceneries.ShowUnder(action->SceneriesUnderId[i]).WaitForShow();
    }
};

} // namespace Corvane
