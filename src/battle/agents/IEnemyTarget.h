#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

class AttackActionInfo;

/// Whom shots can hit: enemies, and the traps that stand among them. It owns the colliders that hits find.
class IEnemyTarget {
public:
    virtual int GetSpawnIndex() const = 0; // names one life in a run, from 1 on
    virtual bool HitBy(AttackActionInfo& attack) = 0; // false: it had no effect
    virtual bool IsValidTarget() const = 0; // on the field and not about to die
    virtual eng::Vec3 GetPosition() const = 0;
    virtual eng::Vec3 GetForward() const = 0;
    virtual eng::Vec3 GetVelocity() const { return eng::Vec3(0); }
    virtual double GetProjectileBreakerPower() const { return 0; }
    virtual bool HasDefense() const { return false; }
    virtual void MoveAgent(eng::Vec3 newPosition) { static_cast<void>(newPosition); } // of several the last
    virtual void PullAgent(eng::Vec3 newPosition) { static_cast<void>(newPosition); } // unless it's moved

protected:
    ~IEnemyTarget() = default;
};

/// A decoy: enemies shoot at it instead of the wall.
class IFakeEnemyTarget {
public:
    virtual eng::Vec3 GetPosition() const = 0;

protected:
    ~IFakeEnemyTarget() = default;
};

/// What the enemies' shots hurt: the wall, and the traps that block the way.
class IDamageable {
public:
    virtual void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint) = 0;

protected:
    ~IDamageable() = default;
};

/// What stops shots, and notices that.
class ICollideWithProjectile {
public:
    virtual void Collide() = 0;

protected:
    ~ICollideWithProjectile() = default;
};

} // namespace Corvane
