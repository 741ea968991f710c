#pragma once

#include "engine/base/Maths.h"

namespace Corvane {

class EnemyBase;

/// Who asks its agent to attack. Without a body of its own it is an attack that another one set off.
class IAttackUnit {
public:
    virtual void AttackOnTarget(const EnemyBase* target) { static_cast<void>(target); } // after each shot
    virtual bool IsManualTargeting() const { return false; } // the player aims it
    virtual eng::Quat GetRotation() const { return eng::Quat(1, 0, 0, 0); } // where it aims

protected:
    ~IAttackUnit() = default;
};

class EmptyAttackUnit final : public IAttackUnit { };

} // namespace Corvane
