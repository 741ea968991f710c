#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"
#include "battle/effects/BeamEmitter.h"
#include "engine/collision/Collider.h"

namespace Corvane {

/// An enemy's beam: it stands between its muzzle and what is in its way, and hits that again and again.
class LaserProjectile final : public ProjectileBase {
    DESCRIBED(LaserProjectile, ProjectileBase)
    FIELD(eng::Handle<BeamEmitter>, m_BeamEmitter);

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;
    void EndAttack(); // whoever shot it is dead

private:
    void MoveProjectile(eng::Vec3, eng::Vec3, float) override { }
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void HitTarget(std::span<const eng::Hit>, eng::Vec3) override { }
    void HitOnce();

    eng::Handle<eng::Collider> m_Target; // of what it burns; none: nothing was there
    eng::Vec3 m_EndPosition{0};
    PulseClock m_Pulses;
};

} // namespace Corvane
