#include "battle/agents/AgentService.h"
#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "engine/collision/Collider.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"

#include <numbers>

namespace Corvane {

using eng::Vec3;

/// Flies in a high arc to a point, and grows on its way up, as it comes nearer to the eye.
class LobbedProjectile : public ProjectileBase {
    DESCRIBED(LobbedProjectile, ProjectileBase)
    FIELD(float, m_HeightMultiplicator) = 1; // height of the arc, as a share of its length
    FIELD(float, m_ScaleMultiplicator) = 2; // at its top
    FIELD(float, m_TimeProgressToEndLife) = 0.95f; // share of its flight after which it lands

protected:
    virtual void Land() = 0; // must end it

private:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Distance = glm::distance(setup.Position, setup.HitPosition);
    }

    float Progress() const // 0 to 1
    {
        const float way = m_Setup.Speed * m_LifeTime;
        return way < m_Distance ? way / m_Distance : 1;
    }

    void MoveProjectile(Vec3 oldPosition, Vec3, float) override
    {
        const float progress = Progress();
        const float height = std::sin(std::numbers::pi_v<float> * progress);
        const Vec3 position = eng::mix(m_Setup.Position, m_Setup.HitPosition, progress)
            + Vec3(0, height * m_Distance * m_HeightMultiplicator, 0);
        object().setPosition(position);
        object().setForward(position - oldPosition);
        object().setLocalScale(Vec3(m_Setup.Size * (1 + height * (m_ScaleMultiplicator - 1))));
    }

    void TargetCollisionDetection(Vec3, Vec3, float) override
    {
        if (Progress() > m_TimeProgressToEndLife)
            Land();
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    float m_Distance = 0; // from start to end, straight
};

/// A stone: hurts one thing near the place where it lands.
class CatapultProjectile final : public LobbedProjectile {
    DESCRIBED(CatapultProjectile, LobbedProjectile)
    FIELD(float, m_ImpactRadius) = 3;

    void Land() override
    {
        Vec3 hitPoint = object().position();
        eng::Collider* found = nullptr;
        if (eng::Colliders::current().overlapSphere(
                hitPoint, m_ImpactRadius, EnemyHitLayerMask(), {&found, 1}))
            if (auto* target = eng::as<IDamageable>(found->owner())) {
                hitPoint = found->closestPoint(hitPoint);
                target->TakeDamage(GetAttack(), hitPoint);
            }
        Effects().Play(Setting().HitSound, hitPoint);
        Effects().Feel(Setting().HitFeelActionId);
        EndOfLife(EndEffect::Shown, hitPoint);
    }
};

/// Does no harm itself: an enemy steps out of it before the wall.
class UndeadCatapultProjectile final : public LobbedProjectile {
    DESCRIBED(UndeadCatapultProjectile, LobbedProjectile)

    void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context) override
    {
        LobbedProjectile::InitializeOnNewInstance(setting, context);
        m_AgentService = context.Services().Require<AgentService>();
        m_WallDefendedBase = context.Services().Require<WallDefendedBase>();
    }

    void Land() override
    {
        constexpr float Spread = 1.05f; // to both sides
        const Vec3 place = m_Setup.HitPosition + Vec3(eng::sharedRandom().range(-Spread, Spread), 0, 0);
        if (Setting().SpawnEnemy.IsValid(Report::Silent)) {
            EnemyBase* enemy
                = m_AgentService->SpawnEnemy(Setting().SpawnEnemy, place, AgentService::Death::IsSilent);
            if (enemy)
                enemy->WallMoved(m_WallDefendedBase->DestinationForEnemies()); // not inside it
        }
        EndOfLife(EndEffect::Shown, object().position());
    }

    AgentService* m_AgentService = nullptr;
    WallDefendedBase* m_WallDefendedBase = nullptr;
};

} // namespace Corvane
