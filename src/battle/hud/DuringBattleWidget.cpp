#include "core/Lifecycle.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Group.h"
#include "framework/GameMessageChannels.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows its group only while the battle runs: a choice of cards covers the field, and a dungeon's next floor
/// comes out of the dark.
class DuringBattleWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(DuringBattleWidget, ScreenWidget)

    void Initialize(IContext&) override
    {
        Messages::Subscribe(GameMessageChannels::GAMEPLAY_RUNNING, {this, &DuringBattleWidget::OnRunning});
    }
    void OnRunning(bool isRunning) { m_IsRunning = isRunning; }

    void OnUpdate(float, bool) override
    {
        constexpr float FadeSeconds = 0.2f;
        constexpr float Gone = -0.5f; // below 0: nothing flashes up where cards follow at once
        const float step = eng::realFrameTime() / FadeSeconds;
        m_Shown = std::clamp(m_Shown + (m_IsRunning ? step : -step), Gone, 1.f);
        object().get<eng::Group>()->setAlpha(std::max(m_Shown, 0.f));
    }

    bool m_IsRunning = true;
    float m_Shown = 1;
};

} // namespace Corvane
