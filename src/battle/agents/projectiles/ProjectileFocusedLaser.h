#pragma once

#include "battle/agents/projectiles/ProjectileLine.h"

namespace Corvane {

class EnemyBase;

/// A beam that its hero holds on one enemy. It does nothing by itself: the hero points it, lets it strike and
/// ends it.
class ProjectileFocusedLaser final : public ProjectileLine {
    DESCRIBED(ProjectileFocusedLaser, ProjectileLine)
public:
    void UpdateTarget(const EnemyBase& target, eng::Vec3 muzzle); // shows it, too
    /// Its target gets more than the others on the line.
    void AttackTarget(float targetDamageMultiplier);
    void Hide() { Emitter().SetEnable(false); } // until it has a target again
    void EndAttack();

private:
    void TargetCollisionDetection(eng::Vec3, eng::Vec3, float) override { }
    void StrikeTarget(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 direction) override;

    int m_PrimaryTargetSpawnIndex = 0;
    float m_PrimaryTargetDamageMultiplier = 1;
};

} // namespace Corvane
