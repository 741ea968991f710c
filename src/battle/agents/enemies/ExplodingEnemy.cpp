/*
 * Makes an enemy that hurts those around it, with a short delay for each. Explode picks the
 * fellows in reach and queues a hit for each; the queue is worked off only in OnUpdateDead, so
 * even the blast of a strike at the wall waits until the enemy is dead. After a strike the state
 * machine calls SelfDespawn, which leads through OnDead to the last blast.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "engine/data/Random.h"

namespace Corvane {

/// Explodes when it strikes and when it dies, and hurts its own people with it. By design a strike at the
/// wall makes it explode twice: as it lands, and as it dies of it.
class ExplodingEnemy final : public EnemyBase {
    DESCRIBED(ExplodingEnemy, EnemyBase)
    FIELD(float, m_AttackAnimationTime) = 0.4f; // seconds until it strikes
    FIELD(float, m_AttackTrapAnimationTime) = 0.4f;
    FIELD(eng::Vec2, m_ExplosionDelayOffsetRange) { -0.1f, 0.1f }; // seconds, added to the delay of each hit

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        EnemyBase::OnNewInstance(enemyId, context);
        const AttackFigures blast = AttackActionAgent().GetFigures(EnemySetting().Attack2ActionId);
        m_ExplodeRadius = blast.AttackRadiusMax;
        m_AttackToOthersDelay = blast.AttackDelay;
        m_DelayedHits.reserve(128);
    }

    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        EnemyBase::Spawn(worldPosition, owner, spawnIndex);
        // Hits left over from the last life must not land in this one.
        m_DelayedHits.clear();
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        // The extra second keeps each cooldown longer than its blow. As the enemy despawns after
        // one strike, no second blow follows.
        AddMeleeStates(states, *this,
            {.CooldownTimeAttributeValue = m_AttackTrapAnimationTime + 1,
                .AttackAnimationTime = m_AttackTrapAnimationTime,
                .DespawnAfterAttack = true},
            {.CooldownTimeAttributeValue = m_AttackAnimationTime + 1,
                .AttackAnimationTime = m_AttackAnimationTime,
                .DespawnAfterAttack = true});
    }

    void Attack() override
    {
        EnemyBase::Attack();
        Explode();
    }
    void SelfDespawn() override
    {
        // Comes before OnDead, which then runs with no attacker remembered from earlier wounds.
        ForgetAttacker();
        OnDead();
    }
    void OnDead() override
    {
        // Queues the blast before the base class handles the death.
        Explode();
        EnemyBase::OnDead();
    }

    void Explode()
    {
        for (EnemyBase* fellow : FindFellows(m_ExplodeRadius)) {
            const float delay = m_AttackToOthersDelay
                + eng::sharedRandom().range(m_ExplosionDelayOffsetRange.x, m_ExplosionDelayOffsetRange.y);
            // Reach is judged now: who walks away is still hit, who comes later is spared. With a
            // delay of 0.3 and the default offsets, hits land after 0.2 to 0.4 seconds. Two blasts
            // can queue the same fellow twice.
            m_DelayedHits.push_back({fellow, delay});
        }
        ShowDeed(EnemyDeed::Explodes, AttackPosition());
        if (const auto* blast
            = eng::as<const ProjectileAttackActionSetting>(EnemySetting().Attack2ActionId.GetSettings())) {
            Effects().Play(blast->AttackSound, GetPosition());
            Effects().Feel(blast->HitFeelActionId);
        }
    }

    void OnUpdateDead(float time) override
    {
        std::erase_if(m_DelayedHits, [&](DelayedHit& hit) {
            hit.Delay -= time;
            if (hit.Delay > 0)
                return false;
            // A fellow may have died or left since it was queued; its hit is then dropped.
            if (hit.Enemy && !hit.Enemy->IsDeadOrInCache())
                ActOn(*hit.Enemy, EnemySetting().Attack2ActionId);
            return true;
        });
    }

    struct DelayedHit {
        eng::Handle<EnemyBase> Enemy; // none once it has left the field
        float Delay; // seconds
    };
    std::vector<DelayedHit> m_DelayedHits;
    float m_ExplodeRadius = 0;
    float m_AttackToOthersDelay = 0; // seconds
};

} // namespace Corvane
