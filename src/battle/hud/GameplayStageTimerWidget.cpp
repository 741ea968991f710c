#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// How long the battle has lasted.
class GameplayStageTimerWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GameplayStageTimerWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_Timer);
    const GameplayService* m_Battle = nullptr;
    int m_Shown = -1; // seconds

    void Initialize(IContext& context) override { m_Battle = &context.Service<GameplayService>(); }
    void OnUpdate(float, bool) override
    {
        const int seconds = m_Battle->GetGameDuration();
        if (std::exchange(m_Shown, seconds) == seconds)
            return;
        m_Timer->SetText(eng::format("{0:00}:{1:00}", seconds / 60, seconds % 60));
    }
};

} // namespace Corvane
