#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyStates.h"
#include "engine/data/Curve.h"
#include "engine/data/Random.h"

namespace Corvane {

/// To which side of its way it swings first.
ENUMERATION(WalkSide, Random, Left, Right)

/// Dances to the wall in waves, and says so when a shot misses it.
class DodgerEnemy final : public EnemyBase {
    DESCRIBED(DodgerEnemy, EnemyBase)
    FIELD(float, m_AttackAnimationTime) = 0.4f; // seconds until a blow lands
    FIELD(FlyOverSettingId, m_DodgeFlyoverId);
    FIELD(LocalizedTermId, m_DodgeTextId);
    FIELD(eng::Curve, m_WalkCurve); // how far it is beside its way: -1 to 1
    FIELD(eng::Vec2, m_WalkCurveFrequencyRange) { 1, 1 }; // of the curve's time to seconds
    FIELD(eng::Vec2, m_WalkCurveAmplitudeRange) { 1, 1 }; // world units
    FIELD(WalkSide, m_WalkCurveSide) = WalkSide::Random;

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        EnemyBase::OnNewInstance(enemyId, context);
        m_DodgeText = m_DodgeTextId.GetTranslation();
    }

    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        EnemyBase::Spawn(worldPosition, owner, spawnIndex);
        eng::Generator& random = eng::sharedRandom();
        m_WalkCurveTime = 0;
        m_VerticalWalkPosition = GetPosition();
        const bool isLeft = m_WalkCurveSide == WalkSide::Left
            || (m_WalkCurveSide == WalkSide::Random && random.share() > 0.5);
        m_WalkCurveFrequency = random.range(m_WalkCurveFrequencyRange.x, m_WalkCurveFrequencyRange.y);
        m_WalkCurveAmplitude
            = random.range(m_WalkCurveAmplitudeRange.x, m_WalkCurveAmplitudeRange.y) * (isLeft ? -1 : 1);
    }

    void CreateEnemyStates(EnemyStateMachine& states) override
    {
        const float cooldown = CooldownPower();
        AddMeleeStates(states, *this,
            {.CooldownTimeAttributeValue = cooldown, .AttackAnimationTime = TrapAnimationTime},
            {.InitialCooldown = Common().EnemyInitialCooldownDefendedBase,
                .CooldownTimeAttributeValue = cooldown,
                .AttackAnimationTime = m_AttackAnimationTime,
                .AlignToWall = true});
    }

    /// By design it never counts as moving, so nobody aims ahead of it.
    void OnMove(float time) override
    {
        const float step = MoveSpeedMultiplier() * time;
        m_VerticalWalkPosition.z -= step * m_MovementSpeed;
        m_WalkCurveTime += step;
        const float side = m_WalkCurve.at(m_WalkCurveTime * m_WalkCurveFrequency) * m_WalkCurveAmplitude;
        const eng::Vec3 position = m_VerticalWalkPosition + eng::Vec3(side, 0, 0);
        const eng::Vec3 way = position - GetPosition();
        object().setPosition(position);
        if (glm::dot(way, way) > 1e-10f)
            object().setForward(way);
    }

    void MoveToPosition(eng::Vec3 position) override
    {
        EnemyBase::MoveToPosition(position);
        m_VerticalWalkPosition.z = position.z;
    }

    void OnHit(bool successfulAttack) override
    {
        if (successfulAttack)
            return;
        Effects().ShowWord(GetSpawnIndex(), GetPosition(), m_DodgeFlyoverId, m_DodgeText);
        ShowDeed(EnemyDeed::Dodges);
    }

    std::string m_DodgeText;
    float m_WalkCurveFrequency = 0;
    float m_WalkCurveAmplitude = 0; // world units to the right
    float m_WalkCurveTime = 0; // seconds
    eng::Vec3 m_VerticalWalkPosition{0}; // where it would be if it walked straight
};

} // namespace Corvane
