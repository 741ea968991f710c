/*
 * Runs an enemy that lives through its ring of others: it spawns them in its first update, charges
 * while any of them is left, fires and begins again. Each update first drops the dead from the
 * ring, then leaves, goes on firing or charges. The ring's size sets how long a charge takes, and
 * the sign of m_AttackTimer tells firing from charging. The ring is told of each shot, so that it
 * stops and hides its beams in time with the orb.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "battle/agents/enemies/OrbChannelerEnemy.h"
#include "battle/agents/enemies/ShootingEnemy.h"

#include <numbers>

namespace Corvane {

using eng::Vec3;

/// A glowing orb amid a ring of channelers. It charges, the slower the fewer they are, and fires at the wall.
/// Nothing hurts it, but it bursts when the last of them is dead.
class OrbEnemy final : public ShootingEnemy {
    DESCRIBED(OrbEnemy, ShootingEnemy)
    FIELD(eng::Handle<eng::Object>, m_OrbTransform); // its middle, where the beams end
    FIELD(float, m_FinalOrbScale) = 2; // when it is charged
    FIELD(float, m_AttackAnimationTime) = 3; // seconds after a shot until it is back
    FIELD(float, m_DelayBeforeFire) = 1; // seconds
    FIELD(float, m_CooldownIncreasePerChanneler) = 2; // seconds for each that is dead

    bool IsValidTarget() const override { return false; }

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        ShootingEnemy::OnNewInstance(enemyId, context);
        AttackActionAgent().IgnoreDamage = true;
        // Read once for the instance; GetCurrentCooldown adds the time for the dead to it.
        m_ChargeTime = ItemPower(EnemySetting().AttackActionId, Common().CooldownAttributeId);
    }

    void Spawn(Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        ShootingEnemy::Spawn(worldPosition, owner, spawnIndex);
        m_ActiveChannelers.clear();
        // Makes the next update spawn a new ring, since the instance may have lived before.
        m_HasChannelers = false;
        m_ChargeTimer = 0;
        m_AttackTimer = -1;
        SetOrbVisible(true);
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        states.Add<EnemyStateWalk>(*this);
        states.Add<EnemyStateStand>(*this);
        // There is no state for knockback or death here: it goes when OnUpdateInternal finds the
        // ring empty.
        states.Add<EnemyStateSelfDespawn>(*this);
    }

    void OnMove(float time) override
    {
        if (!IsAttacking())
            ShootingEnemy::OnMove(time);
    }

    void OnUpdateInternal(float time) override
    {
        // The exchange returns the old value and sets the flag, so this runs once in each life. It
        // must come before the check for an empty ring, which would otherwise end the orb at once.
        if (!std::exchange(m_HasChannelers, true))
            SpawnChannelers();
        // A handle may be empty or its enemy back in the cache. Both must go before Charge, which
        // counts the ring and may call each one in it.
        std::erase_if(m_ActiveChannelers,
            [](const eng::Handle<OrbChannelerEnemy>& one) { return !one || one->IsDeadOrInCache(); });
        // This comes before firing, too: if the last one dies during the delay before the shot,
        // the shot is never fired.
        if (m_ActiveChannelers.empty())
            States().Switch(EnemyStateKind::SelfDespawn);
        else if (IsAttacking())
            AdvanceAttack(time);
        else
            Charge(time * MoveSpeedMultiplier());
    }

    void SpawnChannelers()
    {
        const EnemySettingSpawningOtherEnemiesEvent& ring = EnemySetting().SpawningOtherEnemiesEvent;
        for (int i = 0; i < ring.EnemyCount; ++i) {
            // Spreads them evenly: with four of them the angles are 0, 90, 180 and 270 degrees.
            const float angle
                = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(ring.EnemyCount);
            const Vec3 offset = Vec3(std::cos(angle), 0, std::sin(angle)) * ring.SpawnRadius;
            EnemyBase* enemy = Owner().SpawnEnemy(ring.EnemyToSpawn, GetPosition() + offset);
            auto* channeler = eng::as<OrbChannelerEnemy>(enemy);
            // An enemy that didn't come is passed over in silence, one of the wrong kind is
            // logged. Neither joins the ring.
            if (enemy && !channeler)
                eng::logError(
                    "only an OrbChannelerEnemy feeds an orb, not " + ring.EnemyToSpawn.ToString(), this);
            if (!channeler)
                continue;
            // Each one stops at its own distance, so the ring keeps its shape around the standing
            // orb. With a distance of 5 and a radius of 2, the one farthest back gets 7 and the
            // foremost 3.
            channeler->SetData(*m_OrbTransform, m_DistanceToAttack + offset.z);
            m_ActiveChannelers.push_back(channeler);
        }
        ShowDeed(EnemyDeed::OrbAppears);
    }

    // --- charging

    float GetCurrentCooldown() const
    {
        // Counted against the setting, so one that never came slows the charge like a dead one.
        // With a charge time of 4, five in the ring and three left, it takes 4 + 2 * 2 = 8
        // seconds.
        const int dead = EnemySetting().SpawningOtherEnemiesEvent.EnemyCount
            - static_cast<int>(m_ActiveChannelers.size());
        return m_ChargeTime + m_CooldownIncreasePerChanneler * static_cast<float>(dead);
    }

    // The time comes scaled by the move speed: at half speed the orb also charges half as fast.
    // AdvanceAttack gets the plain time.
    void Charge(float time)
    {
        m_ChargeTimer += time;
        // The share can fall when a channeler dies: 3 of 4 seconds are 0.75, but 3 of 6 only 0.5,
        // and orb and bar shrink with it.
        const float share = std::min(m_ChargeTimer / GetCurrentCooldown(), 1.f);
        // Grows from 1 to m_FinalOrbScale: half charged with a final scale of 2 it is 1.5.
        if (Model())
            Model()->scaleJoint(Model()->joint("orb"), Vec3(1 + share * (m_FinalOrbScale - 1)));
        if (DefenseBar())
            DefenseBar()->SetProgress(share);
        if (m_ChargeTimer > GetCurrentCooldown())
            Attack();
    }

    // --- firing

    bool IsAttacking() const { return m_AttackTimer >= 0; }

    void Attack() override
    {
        // Zero already counts as attacking, so the next update goes to AdvanceAttack.
        m_AttackTimer = 0;
        // With the default times the beams go after 1 second, together with the orb, and the ring
        // is free again after 4, when the orb is back.
        for (const eng::Handle<OrbChannelerEnemy>& channeler : m_ActiveChannelers)
            channeler->StartAttack(m_DelayBeforeFire, m_DelayBeforeFire + m_AttackAnimationTime);
    }

    void AdvanceAttack(float time)
    {
        m_AttackTimer += time;
        // The visible orb also marks the shot as not yet fired. Hiding it here keeps the later
        // updates from firing again.
        if (m_IsOrbVisible && m_AttackTimer >= m_DelayBeforeFire) {
            SetOrbVisible(false);
            Shoot(WayToWall());
            ShowDeed(EnemyDeed::OrbFires, m_OrbTransform->position());
        }
        if (m_AttackTimer < m_DelayBeforeFire + m_AttackAnimationTime)
            return;
        m_AttackTimer = -1;
        m_ChargeTimer = 0;
        SetOrbVisible(true);
        ShowDeed(EnemyDeed::OrbAppears);
    }

    void SetOrbVisible(bool isVisible)
    {
        // Set even without a model, because the firing and the burst depend on it.
        m_IsOrbVisible = isVisible;
        if (Model())
            Model()->showJoint(Model()->joint("hips"), isVisible); // its claws go and come with it
        if (DefenseBar())
            DefenseBar()->setEnabled(isVisible);
    }

    void SelfDespawn() override // by design it doesn't count as killed
    {
        // Between a shot and the orb's return there is nothing to burst, so it then leaves without
        // the effect.
        if (m_IsOrbVisible)
            ShowDeed(EnemyDeed::OrbBursts, m_OrbTransform->position());
        Despawn();
    }

    std::vector<eng::Handle<OrbChannelerEnemy>> m_ActiveChannelers;
    bool m_HasChannelers = false;
    bool m_IsOrbVisible = false;
    float m_ChargeTime = 0, m_ChargeTimer = 0; // seconds; the first with all channelers
    float m_AttackTimer = -1; // seconds since it began to fire; negative: it charges
};

} // namespace Corvane
