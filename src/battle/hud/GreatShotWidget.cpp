#include "battle/BattleMessages.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "framework/IContext.h"
#include "ui/effects/EffectsOverlay.h"

namespace Corvane {

/// Praises shots that the player has aimed, and that defeat many at once; and tells in the last slow moment
/// that the stage is won, or that the wall falls.
class GreatShotWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GreatShotWidget, ScreenWidget)
    FIELD(eng::Handle<EffectsOverlay>, m_Overlay);
    FIELD(std::vector<int>, m_Kills); // that a nice, a great, an amazing and an ultimate shot must have
    FIELD(float, m_Patience) = 0.5f; // seconds for the next enemy of the same shot
    int m_Attack = -1, m_Fallen = 0; // by that attack
    float m_Quiet = 0;
    bool m_HasFallen = false; // the wall

    void Initialize(IContext&) override
    {
        Service<WallDefendedBase>().HealthChanged.add({this, &GreatShotWidget::OnHealthChanged});
        Service<GameplayService>().StageWon.add({this, &GreatShotWidget::OnStageWon});
    }
    void OnShow(bool) override
    {
        Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &GreatShotWidget::OnEnemyKilled});
    }
    void OnHide(bool, bool) override
    {
        Messages::Unsubscribe(BattleMessages::ENEMY_KILLED, {this, &GreatShotWidget::OnEnemyKilled});
    }

    void OnEnemyKilled(const EnemySettingId&, int attack, bool aimed)
    {
        if (!aimed)
            return;
        if (std::exchange(m_Attack, attack) != attack)
            Praise();
        ++m_Fallen;
        m_Quiet = 0;
    }
    void OnUpdate(float time, bool) override
    {
        m_Quiet += time;
        if (m_Fallen > 0 && m_Quiet > m_Patience)
            Praise();
    }

    void OnStageWon() { Show(Settings<EffectOverlaySettingCollection>().FinishMatchWin); }
    /// Not only when the battle is over: a second chance may be offered first.
    void OnHealthChanged()
    {
        const bool hadFallen = std::exchange(m_HasFallen, Service<WallDefendedBase>().IsDestroyed());
        if (m_HasFallen && !hadFallen && Service<GameplayService>().GetEnemiesLeft() > 0)
            Show(Settings<EffectOverlaySettingCollection>().FinishMatchLose);
    }

    void Praise()
    {
        const auto& effects = Settings<EffectOverlaySettingCollection>();
        const EffectOverlaySettingId* const words[] = {&effects.AfterShotNiceShot,
            &effects.AfterShotGreatShot, &effects.AfterShotAmazingShot, &effects.AfterShotUltimateShot};
        const int fallen = std::exchange(m_Fallen, 0);
        const auto best = std::ranges::count_if(m_Kills, [fallen](int kills) { return fallen >= kills; });
        if (best > 0)
            Show(*words[std::min<size_t>(static_cast<size_t>(best), std::size(words)) - 1]);
    }
    void Show(const EffectOverlaySettingId& effect)
    {
        if (!effect.IsEmpty())
            eng::detach(m_Overlay->ShowEffect(effect));
    }
};

} // namespace Corvane
