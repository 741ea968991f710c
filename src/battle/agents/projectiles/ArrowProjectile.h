#pragma once

#include "battle/agents/projectiles/ProjectileBase.h"

namespace Corvane {

class GameplayCommonSetting;

/// An enemy's shot: flies straight until it meets the wall, or a trap that blocks the way.
class ArrowProjectile final : public ProjectileBase {
    DESCRIBED(ArrowProjectile, ProjectileBase)
    void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context) override;
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;
    void MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    void HitTarget(std::span<const eng::Hit>, eng::Vec3) override { }

    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
};

} // namespace Corvane
