/*
 * Throws at the wall or at a fake target, and shows a new stone after a pause. Attack chooses the
 * aim, shoots, hides the stone and starts m_ReloadTimer, which OnUpdateInternal counts down. The
 * timer rules only what is seen: Attack doesn't ask it, and the cooldown is handed to the attack
 * state.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "battle/agents/enemies/ShootingEnemy.h"
#include "battle/agents/wall/WallDefendedBase.h"

namespace Corvane {

using eng::Vec3;

/// Throws at the wall from far away. It is too heavy to be pushed.
class CatapultEnemy final : public ShootingEnemy {
    DESCRIBED(CatapultEnemy, ShootingEnemy)
    FIELD(bool, m_IgnoreFakeTarget) = false;
    FIELD(eng::Vec2, m_CooldownOffsetRange) { 0, 0.25f }; // seconds
    FIELD(float, m_AttackAnimationTime) = 0; // seconds until its arm lets go
    FIELD(float, m_ReloadTime) = 1; // seconds until the next stone lies there

    void Spawn(Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        ShootingEnemy::Spawn(worldPosition, owner, spawnIndex);
        m_ReloadTimer = 0;
        ShowShotInHand(true);
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        states.Add<EnemyStateWalk>(*this);
        states.Add<EnemyStateAttackWall>(*this,
            EnemyStateAttack::Setup{.InitialCooldown = Common().EnemyCooldownAfterReachedPosition,
                .CooldownTimeAttributeValue = CooldownPower(),
                .CooldownOffsetRange = m_CooldownOffsetRange,
                .AttackAnimationTime = m_AttackAnimationTime});
        states.Add<EnemyStateDead>(*this);
    }

    void Attack() override
    {
        const Vec3 from = AttackPosition();
        // Straight ahead on the ground: its own x and the z of the wall.
        Vec3 to(GetPosition().x, 0, Wall().object().position().z);
        if (FakeTarget && !m_IgnoreFakeTarget)
            to = FakeTarget->GetPosition();
        // Shifts the aim along the line of the shot. From z 20 to z 0 at equal height, an offset
        // of 2 aims at z -2.
        to += eng::normalise(to - from) * AttributePower(Common().TargetPositionOffsetAttributeId);
        if (!m_IgnoreFakeTarget)
            object().setForward(Vec3(to.x, 0, to.z) - GetPosition());
        Shoot({from, to});
        ShowShotInHand(false);
        m_ReloadTimer = m_ReloadTime;
    }

    void OnUpdateInternal(float time) override
    {
        // Once loaded it leaves here, so the stone is shown once for each reload.
        if (m_ReloadTimer <= 0)
            return;
        m_ReloadTimer -= time;
        if (m_ReloadTimer <= 0)
            ShowShotInHand(true);
    }

    float m_ReloadTimer = 0; // seconds; 0: it is loaded
};

} // namespace Corvane
