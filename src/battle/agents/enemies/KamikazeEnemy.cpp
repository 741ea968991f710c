#include "battle/agents/enemies/EnemyStates.h"

namespace Corvane {

/// Strikes once, the wall or a trap, and is gone.
class KamikazeEnemy final : public EnemyBase {
    DESCRIBED(KamikazeEnemy, EnemyBase)
    FIELD(float, m_AttackAnimationTime) = 1; // seconds until it strikes

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        AddMeleeStates(states, *this,
            {.CooldownTimeAttributeValue = CooldownPower(),
                .AttackAnimationTime = TrapAnimationTime,
                .DespawnAfterAttack = true},
            {.CooldownTimeAttributeValue = m_AttackAnimationTime + 1,
                .AttackAnimationTime = m_AttackAnimationTime,
                .DespawnAfterAttack = true});
    }

    void SelfDespawn() override
    {
        EnemyBase::SelfDespawn();
        ShowDeed(EnemyDeed::Vanishes);
        RegisterSelfKill(); // by design: the player gets its coins
        Despawn();
    }
};

} // namespace Corvane
