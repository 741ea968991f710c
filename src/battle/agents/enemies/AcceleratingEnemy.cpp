#include "battle/agents/enemies/EnemyStates.h"
#include "engine/data/Curve.h"
#include "engine/render/ParticleEffect.h"

namespace Corvane {

/// Runs at the wall faster and faster, strikes the harder the faster it was, and leaps back to where it came
/// from to run again. A hit makes it start from slow.
class AcceleratingEnemy final : public EnemyBase {
    DESCRIBED(AcceleratingEnemy, EnemyBase)
    FIELD(AttributeSettingId, m_AccelerationDamageMultiplierAttributeId); // of a blow at full speed
    FIELD(eng::Handle<eng::ParticleEffect>, m_TrailParticle); // while it charges; may be none
    FIELD(float, m_ChargeAnimRatio) = 0.5f; // share of its full speed from which it charges
    FIELD(float, m_DontDischargeDistanceRatio) = 0.9f; // share of its way from which nothing stops it
    FIELD(float, m_DontDischargeAnimSpeed) = 0.35f; // of the charge after a hit there
    FIELD(float, m_AttackAnimationTime) = 0.6f; // seconds until a blow lands
    FIELD(float, m_DelayBeforeTeleport) = 1.1f; // seconds after a blow
    FIELD(float, m_MaxAcceleration) = 10; // how many times faster at last
    FIELD(eng::Curve, m_AccelerationCurve); // share of its full speed over the share of its way

    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        EnemyBase::Spawn(worldPosition, owner, spawnIndex);
        m_InitialPosition = GetPosition();
        m_ResetRatio = m_LastCurveRatio = m_TeleportTimer = 0;
        SetCharged(false);
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        AddMeleeStates(states, *this,
            {.CooldownTimeAttributeValue = CooldownPower(), .AttackAnimationTime = TrapAnimationTime},
            {.CooldownTimeAttributeValue = m_DelayBeforeTeleport + m_AttackAnimationTime + 1,
                .AttackAnimationTime = m_AttackAnimationTime,
                .ResetCooldownOnEnter = true,
                .PlayIdleAnimOnEnter = false});
    }

    float PathRatio() const // 0 where it came from, 1 where it strikes
    {
        const float way = m_InitialPosition.z - DestinationZ() - m_DistanceToAttack;
        return way > 0 ? std::clamp((m_InitialPosition.z - GetPosition().z) / way, 0.f, 1.f) : 1;
    }

    void OnMove(float time) override
    {
        m_ResetRatio = std::min(m_ResetRatio, PathRatio()); // it may have been sent back
        m_LastCurveRatio = std::clamp(m_AccelerationCurve.at(PathRatio() - m_ResetRatio), 0.f, 1.f);
        EnemyBase::OnMove(time * (1 + m_LastCurveRatio * std::max(m_MaxAcceleration - 1, 0.f)));
        if (m_IsCharged && IsSlowed()) {
            Discharge();
        } else if (!m_IsCharged && m_LastCurveRatio >= m_ChargeAnimRatio && !IsSlowed()) {
            SetCharged(true);
            Play(EnemySetting().ChargeAnimation);
        }
    }

    void OnHit(bool successfulAttack) override
    {
        if (!successfulAttack)
            return;
        m_ResetRatio = PathRatio();
        if (m_ResetRatio >= m_DontDischargeDistanceRatio) {
            SetCharged(!IsSlowed());
            if (m_IsCharged)
                SetChargeAnimationSpeed(m_DontDischargeAnimSpeed);
        } else if (m_IsCharged && IsMoving()) {
            Discharge();
        } else {
            SetCharged(false);
        }
    }

    void Attack() override
    {
        const float most
            = ItemPower(EnemySetting().AttackActionId, m_AccelerationDamageMultiplierAttributeId);
        AttackPlayerDefendedBase((most - 1) * m_LastCurveRatio + 1);
        m_TeleportTimer = m_DelayBeforeTeleport;
    }

    void OnDead() override
    {
        SetCharged(false);
        EnemyBase::OnDead();
    }

    void OnUpdateInternal(float time) override
    {
        if (m_TeleportTimer <= 0)
            return;
        m_TeleportTimer -= time;
        if (m_TeleportTimer > 0)
            return;
        ShowDeed(EnemyDeed::LeapsBack);
        MoveAgent(m_InitialPosition);
        m_ResetRatio = 0;
    }

    void MoveAgent(eng::Vec3 newPosition) override
    {
        EnemyBase::MoveAgent(newPosition);
        SetChargeAnimationSpeed(EnemySetting().ChargeAnimation.Speed);
        if (m_IsCharged)
            Discharge();
        if (m_TrailParticle)
            m_TrailParticle->clear(); // else its dust leaps with it
    }

    bool IsSlowed() const { return MoveSpeedMultiplier() < 1; }
    void Discharge()
    {
        SetCharged(false);
        Play(EnemySetting().WalkAnimation);
    }
    void SetCharged(bool isCharged)
    {
        m_IsCharged = isCharged;
        if (!m_TrailParticle)
            return;
        if (isCharged)
            m_TrailParticle->play();
        else
            m_TrailParticle->stop(); // what has been stirred up settles
    }
    void SetChargeAnimationSpeed(float speed)
    {
        if (Corvane::AnimatorController* animator = AnimatorController())
            animator->SetBaseSpeed(EnemyAnimatorSpeedMultiplier::Charge, speed);
    }

    eng::Vec3 m_InitialPosition{0};
    float m_ResetRatio = 0; // share of its way at which it last began to speed up
    float m_LastCurveRatio = 0; // share of its full speed
    float m_TeleportTimer = 0; // seconds until it leaps back; 0: it doesn't
    bool m_IsCharged = false;
};

} // namespace Corvane
