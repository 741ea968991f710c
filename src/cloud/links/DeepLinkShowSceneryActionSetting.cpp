#include "cloud/links/DeepLinkShowSceneryActionSetting.h"

#include "framework/IContext.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

bool DeepLinkAction::IsPossible(IContext& context) const
{
    return m_Condition ? m_Condition->Holds(context) : SceneryId.IsValid();
}

eng::Task<> DeepLinkShowSceneryActionSetting::Execute(IContext& context) const
{
    const eng::Subscription noInput = context.Service<IInputBlockingService>().Block();
    const DeepLinkAction* action = m_MainAction.IsPossible(context) ? &m_MainAction : nullptr;
    for (size_t i = 0; i < m_FallbackActions.size() && !action; ++i)
        if (m_FallbackActions[i].IsPossible(context))
            action = &m_FallbackActions[i];
    if (!action)
        co_return;
    auto& sceneries = context.Service<ISceneryService>();
    co_await sceneries.Show(action->SceneryId, action == &m_MainAction ? GetMainData() : SceneryData())
        .WaitForShow();
    for (size_t i = action->SceneriesUnderId.size(); i-- > 0;)
        co_await sceneries.ShowUnder(action->SceneriesUnderId[i]).WaitForShow();
}

} // namespace Corvane
