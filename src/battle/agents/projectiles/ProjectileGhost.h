#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

/// Hunts one enemy after the other, in waves to both sides of its way. It touches as many as it has hits, and
/// lives so many times its interval.
class ProjectileGhost : public ProjectileBase {
    DESCRIBED(ProjectileGhost, ProjectileBase)
    FIELD(float, m_SineAmplitude) = 3; // world units
    FIELD(int, m_SineHalfWaves) = 1; // on the way to each enemy
    FIELD(float, m_SearchRadius) = 25;
    FIELD(float, m_MinTargetDistance) = 5; // who is nearer is a poor choice
    FIELD(float, m_ForwardConeAngle) = 45; // degrees to each side: so are those beside its way

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;

protected:
    void MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void HitTarget(std::span<const eng::Hit> hits, eng::Vec3 direction) override;
    virtual bool HasReachedHitLimit() const { return m_TargetsHit >= m_Setup.HitCount; }
    virtual void FinishTravel(eng::Vec3 position) { EndOfLife(EndEffect::Shown, position); }

private:
    const IEnemyTarget* FindBestEnemy(eng::Vec3 from) const;
    void StartSegment(eng::Vec3 from);
    void Touch(IEnemyTarget& target, eng::Vec3 position, eng::Vec3 direction);

    struct Segment { // straight to where an enemy will be
        eng::Vec3 Start, Way, Side; // the side to which it swings
        float Length;
    } m_Segment{};
    float m_TraveledAlongSegment = 0;
    float m_PerpendicularSign = 1; // of the next segment
    int m_TargetsHit = 0; // also those whom it couldn't hurt
};

} // namespace Corvane
