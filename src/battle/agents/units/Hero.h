#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/units/UnitBase.h"

namespace Corvane {

/// Stands on the wall, turns to an enemy and shoots.
class Hero final : public UnitBase, public IAttackUnit {
    DESCRIBED(Hero, UnitBase)
    FIELD(eng::Handle<eng::Object>, m_Visual); // what turns
    FIELD(eng::Handle<eng::Object>, m_FireFrom); // where the muzzle flashes; may be none
    FIELD(eng::Handle<AnimatorController>, m_AnimatorController);
    FIELD(AnimationSettingId, m_AttackAnimation);
    FIELD(float, m_RotationDuration) = 0.2f; // seconds

    void OnUpdateInternal(float time) override;
    bool OnCooldown(float timeAfterFromCooldown) override;
    void AttackOnTarget(const EnemyBase* target) override;
    eng::Quat GetRotation() const override { return object().rotation(); }

    eng::Quat m_WantedRotation{1, 0, 0, 0};
    float m_TurnTime = 0; // seconds until it looks there
};

} // namespace Corvane
