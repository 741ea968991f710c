#include "battle/BattleMessages.h"
#include "ui/effects/EffectsOverlay.h"

namespace Corvane {

/// How many enemies one shot must defeat for a word of praise.
struct PraisedShot {
    DESCRIBED(PraisedShot)
    FIELD(int, Kills) = 1;
    FIELD(EffectOverlaySettingId, Effect);
};

/// Praises shots that the player has aimed, and that defeat many at once.
class GreatShotWidget final : public ScreenWidget {
    DESCRIBED(GreatShotWidget, ScreenWidget)
    FIELD(eng::Handle<EffectsOverlay>, m_Overlay);
    FIELD(std::vector<PraisedShot>, m_Shots); // the smallest first
    FIELD(float, m_Patience) = 0.5f; // seconds for the next enemy of the same shot
    int m_Attack = -1, m_Kills = 0;
    float m_Quiet = 0;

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
        ++m_Kills;
        m_Quiet = 0;
    }
    void OnUpdate(float time, bool) override
    {
        m_Quiet += time;
        if (m_Kills > 0 && m_Quiet > m_Patience)
            Praise();
    }

    void Praise()
    {
        const PraisedShot* best = nullptr;
        for (const PraisedShot& shot : m_Shots)
            if (m_Kills >= shot.Kills)
                best = &shot;
        m_Kills = 0;
        if (best)
            eng::detach(m_Overlay->ShowEffect(best->Effect));
    }
};

} // namespace Corvane
