#include "battle/agents/IEnemyTarget.h"
#include "engine/collision/Collider.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/Time.h"

namespace Corvane {

/// The leader of the enemies watches the battle from its edge. Nothing hurts it: where a shot strikes, its
/// shield shows for a moment.
class EnemyLeader final : public eng::Component, public ICollideWithProjectile {
    DESCRIBED(EnemyLeader, eng::Component)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Model); // whose joint "shield" is the shield
    FIELD(eng::Handle<eng::Collider>, m_Collider);
    FIELD(float, m_ShowShieldForNSeconds) = 0.4f;

    void created() override
    {
        m_Collider->setOwner(this);
        ShowShield(false);
    }

    void Collide() override
    {
        if (m_ShieldTimer > 0)
            return; // by design it shows as long as for the first of several
        m_ShieldTimer = m_ShowShieldForNSeconds;
        ShowShield(true);
    }

    void update() override
    {
        if (m_ShieldTimer <= 0)
            return;
        m_ShieldTimer -= eng::frameTime();
        if (m_ShieldTimer <= 0)
            ShowShield(false);
    }

    void ShowShield(bool isShown) { m_Model->showJoint(m_Model->joint("shield"), isShown); }

    float m_ShieldTimer = 0; // seconds
};

} // namespace Corvane
