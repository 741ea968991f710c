#pragma once

#include "battle/agents/projectiles/MuzzleGlide.h"
#include "engine/types/Described.h"

namespace Corvane {

/// On whose side somebody fights.
ENUMERATION(AttackOwner, None, Player, Enemy)

/// How a projectile starts. What the two targets mean depends on how the attack casts: a point, or for rows
/// and for shots without a target a direction.
struct ProjectileSetup {
    AttackOwner Owner = AttackOwner::None;
    int CastIndex = 0; // its number in the volley
    int ChainIndex = 0; // how many targets the attack has leapt on from
    eng::Vec3 Position{0};
    eng::Quat Rotation{1, 0, 0, 0}; // it flies forward
    eng::Vec3 TargetPosition{0};
    eng::Vec3 PredicateTargetHitPosition{0}; // where it should meet its moving target
    float Speed = 0;
    float AttackRadiusMax = 0;
    int Penetration = 0; // enemies that it flies through before the last
    int Bounce = 0; // off walls
    float Size = 1;
    int HitCount = 0; // pulses, of kinds that stay
    float HitInterval = 0; // seconds between them
    int ProtectedSpawnIndex = 0; // an enemy that it spares at first
    float AttackDelay = 0; // seconds that it waits before it starts
    MuzzleGlide Glide; // of what one sees of it
};

} // namespace Corvane
