#include "battle/agents/enemies/EnemyLeaderService.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Group.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The speech bubble of the enemies' leader.
class EnemyLeaderReactionWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnemyLeaderReactionWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_WidgetGroup);
    FIELD(eng::Handle<TextHandler>, m_ReactionText);

    void Initialize(IContext& context) override
    {
        m_WidgetGroup->setAlpha(0);
        context.Service<EnemyLeaderService>().Reacts.add({this, &EnemyLeaderReactionWidget::OnReaction});
    }

    void OnReaction(const EnemyLeaderReactionSetting& reaction) { eng::detach(ShowReaction(&reaction)); }

    /// By design the end of an earlier one ends a later one too.
    eng::Task<> ShowReaction(const EnemyLeaderReactionSetting* reaction)
    {
        m_ReactionText->SetText(reaction->Text.GetTranslation());
        m_WidgetGroup->setAlpha(1);
        co_await eng::delay(
            static_cast<double>(reaction->ShowForXSeconds), eng::Clock::Game, eng::life(*this));
        m_WidgetGroup->setAlpha(0);
        m_ReactionText->SetText("");
    }
};

} // namespace Corvane
