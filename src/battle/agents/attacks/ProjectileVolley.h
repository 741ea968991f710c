#pragma once

#include "battle/agents/attacks/AttackData.h"
#include "battle/agents/projectiles/ProjectileSetup.h"

#include <vector>

namespace Corvane {

class AttackActionInfo;
class EnemyBase;
class FieldDescription;
class GameAttackActionAgent;
class IContext;
class ISoundService;
class ProjectileBase;
class ProjectileManager;

/// Casts the shots of one combatant's attacks, some of them later than others.
class ProjectileVolley {
public:
    ProjectileVolley(GameAttackActionAgent& agent, IContext& context);
    ~ProjectileVolley() { Clear(); }

    void CastAt(const VolleyData& volley, EnemyBase& target, int chainIndex = 0);
    /// Without a target: along the aim of the unit, in any direction, or to the kept position.
    void Cast(const VolleyData& volley, const IAttackUnit& unit);

    /// Adds the figures of the attack to the setup. None when the shot waits, or nothing can be shot.
    ProjectileBase* SpawnProjectile(const AttackActionItem& action, const AttackData& attack,
        ProjectileSetup setup, EnemyBase* target = nullptr);

    void OnUpdate(float time);
    void Clear(); // forgets the shots that wait

private:
    struct Shot {
        eng::Vec3 Position, Direction, TargetPosition, HitPosition;
    };
    struct CastProjectileDelay {
        AttackActionInfo* Info;
        ProjectileSetup Setup;
        float Timer;
    };
    float ShootingPlaneHeight(Corvane::ShootingPlane plane, eng::Vec3 firePosition) const;
    eng::Vec3 AimOf(const VolleyData& volley, const IAttackUnit& unit, eng::Vec3 from) const;
    void AddFan(const VolleyData& volley, eng::Vec3 from, eng::Vec3 aim);
    void AddRow(const VolleyData& volley, eng::Vec3 from, eng::Vec3 aim, std::vector<Shot>& shots);
    void Fire(const VolleyData& volley, const std::vector<Shot>& shots, EnemyBase* target, int chainIndex);
    ProjectileBase* Launch(AttackActionInfo& info, const ProjectileSetup& setup, float simulationTime);

    GameAttackActionAgent& m_Agent;
    FieldDescription* m_FieldDescription;
    ProjectileManager* m_ProjectileManager;
    ISoundService* m_SoundService; // may be none
    std::vector<Shot> m_Shots;
    std::vector<eng::Vec3> m_Points;
    std::vector<CastProjectileDelay> m_CastProjectileDelays;
};

} // namespace Corvane
