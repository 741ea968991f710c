#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/effects/BeamEmitter.h"

namespace Corvane {

/// A shot that doesn't fly: it joins its start to its end at once, and strikes whoever stands between.
class ProjectileLine : public ProjectileBase {
    DESCRIBED(ProjectileLine, ProjectileBase)
    FIELD(eng::Handle<BeamEmitter>, m_BeamEmitter);

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;

protected:
    void SetSize(float size) override;
    void MoveProjectile(eng::Vec3, eng::Vec3, float) override { }
    void HitTarget(std::span<const eng::Hit> hits, eng::Vec3 direction) override;
    virtual void StrikeTarget(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 direction)
    {
        HitEnemy(target, hitPosition, direction);
    }

    void SetEnd(eng::Vec3 end); // at the height where shots fly
    void SetMuzzle(eng::Vec3 muzzle) { m_Muzzle = muzzle; } // where it is seen to begin
    void Strike(); // everybody on the line, once
    eng::Vec3 End() const { return m_End; }
    BeamEmitter& Emitter() const { return *m_BeamEmitter; }

private:
    eng::Vec3 m_End{0}, m_Muzzle{0};
};

} // namespace Corvane
