#include "battle/agents/units/WeaponUnit.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameplayService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "core/Lifecycle.h"
#include "engine/ui/Group.h"
#include "framework/IContext.h"
#include "ui/LocalizedTermId.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Reddens the field before the wall with every hit that it takes, the harder the more, and keeps it red
/// while the wall is about to fall. Before that it tells what helps, unless the player does it already.
class WallDangerWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(WallDangerWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Light);
    FIELD(LocalizedTermId, m_Warning);
    FIELD(float, m_WarnBelow) = 0.6f; // share of the wall's health
    FIELD(float, m_DangerBelow) = 0.3f; // the same
    FIELD(float, m_HitSeconds) = 0.45f; // until a hit has faded
    FIELD(float, m_BeatSeconds) = 0.9f; // while in danger

    float m_Health = 1;
    float m_Hit = 0; // 1: just now
    float m_Beat = 0; // seconds in danger

    void Initialize(IContext&) override
    {
        Service<WallDefendedBase>().HealthChanged.add({this, &WallDangerWidget::OnHealthChanged});
        Service<GameplayService>().StageWon.add({this, &WallDangerWidget::OnStageWon});
    }

    void OnStageWon() { Service<IFlyOverManager>().EndHint(); } // nobody is there any more
    void OnHealthChanged()
    {
        constexpr float HardHit = 0.1f, LeastHit = 0.25f; // share of the wall, and of the light
        const float health = Service<WallDefendedBase>().GetHealthPercentage();
        if (health < m_Health)
            m_Hit = std::max(m_Hit, std::clamp((m_Health - health) / HardHit, LeastHit, 1.f));
        if (m_Health >= m_WarnBelow && health < m_WarnBelow && health > 0 && !IsDefended())
            Service<IFlyOverManager>().Hint(m_Warning.GetTranslation());
        else if (health <= 0 && m_Health > 0)
            Service<IFlyOverManager>().EndHint(); // too late
        m_Health = health;
    }

    bool IsDefended() const
    {
        const auto* weapon = eng::as<WeaponUnit>(Service<UnitSpawnService>().GetMainWeapon());
        return weapon && weapon->DefendsWall();
    }

    void OnUpdate(float time, bool) override
    {
        m_Hit = std::max(m_Hit - time / m_HitSeconds, 0.f);
        const bool inDanger = m_Health < m_DangerBelow;
        m_Beat = inDanger ? m_Beat + time : 0;
        const float danger = inDanger ? 0.6f - 0.25f * std::cos(m_Beat / m_BeatSeconds * 2 * eng::Pi) : 0;
        m_Light->setAlpha(std::max(danger, 0.6f * m_Hit));
    }
};

} // namespace Corvane
