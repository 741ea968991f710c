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

/// Casts the shots of one combatant's attacks, some of them later than others. Everything that flies over the
/// field starts here: of heroes, weapons, walls and enemies.
class ProjectileVolley {
public:
    ProjectileVolley(GameAttackActionAgent& agent, IContext& context);
    ~ProjectileVolley() { Clear(); }

    void CastAt(const VolleyData& volley, EnemyBase& target, int chainIndex = 0);
    /// Without a target: along the aim of the unit, in any direction, or to the kept position.
    void Cast(const VolleyData& volley, const IAttackUnit& unit);
    /// One shot, aimed by the caller. None when nothing can be shot.
    ProjectileBase* Launch(const VolleyData& volley, const Aim& aim, EnemyBase* target = nullptr);

    void OnUpdate(float time);
    void Clear(); // forgets the shots that wait

private:
    struct CastProjectileDelay {
        AttackActionInfo* Info;
        ProjectileSetup Setup;
        float TimeLeft; // seconds
    };
    float ShootingPlaneHeight(Corvane::ShootingPlane plane, eng::Vec3 firePosition) const;
    eng::Vec3 AimOf(const VolleyData& volley, const IAttackUnit& unit, eng::Vec3 from) const;
    void AddFan(const VolleyData& volley, eng::Vec3 from, eng::Vec3 aim);
    void AddRow(const VolleyData& volley, eng::Vec3 from, eng::Vec3 aim, std::vector<Aim>& aims);
    void Fire(const VolleyData& volley, const std::vector<Aim>& aims, EnemyBase* target, int chainIndex);
    ProjectileSetup GetSetup(const VolleyData& volley, const Aim& aim) const;
    ProjectileBase* Launch(const VolleyData& volley, const ProjectileSetup& setup, EnemyBase* target);
    ProjectileBase* Start(AttackActionInfo& info, const ProjectileSetup& setup, float simulationTime);

    GameAttackActionAgent& m_Agent;
    FieldDescription* m_FieldDescription;
    ProjectileManager* m_ProjectileManager;
    ISoundService* m_SoundService; // may be none
    std::vector<Aim> m_Aims;
    std::vector<eng::Vec3> m_Points;
    std::vector<CastProjectileDelay> m_CastProjectileDelays;
};

} // namespace Corvane
