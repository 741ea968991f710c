#pragma once

#include "battle/agents/attacks/AttackFigures.h"
#include "battle/agents/projectiles/MuzzleGlide.h"
#include "engine/types/Described.h"

#include <optional>

namespace Corvane {

/// On whose side somebody fights.
ENUMERATION(AttackOwner, None, Player, Enemy)

/// Where a shot starts, and where it goes.
struct Aim {
    eng::Vec3 Position{0};
    eng::Vec3 Direction{0, 0, 1};
    std::optional<eng::Vec3> Target{}; // where its target stands; none: it flies without one
    eng::Vec3 HitPosition{0}; // where it should meet its moving target, or come down
};

/// How a projectile starts.
struct ProjectileSetup : ShotFigures {
    AttackOwner Owner = AttackOwner::None;
    int CastIndex = 0; // its number in the volley
    int ChainIndex = 0; // how many targets the attack has leapt on from
    eng::Vec3 Position{0};
    eng::Quat Rotation{1, 0, 0, 0}; // it flies forward
    std::optional<eng::Vec3> Target; // as in its aim
    eng::Vec3 HitPosition{0};
    int ProtectedSpawnIndex = 0; // an enemy that it spares at first
    MuzzleGlide Glide; // of what one sees of it

    /// Kinds that reach their target at once go as far as they can without one.
    eng::Vec3 TargetOrReach() const
    {
        return Target.value_or(Position + Rotation * eng::Vec3(0, 0, AttackRadiusMax));
    }
};

} // namespace Corvane
