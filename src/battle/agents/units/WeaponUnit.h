#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/units/UnitBase.h"

namespace Corvane {

/// The big weapon on the wall. It turns to enemies by itself, until the player aims it: then the next shot
/// goes where he wants.
class WeaponUnit final : public UnitBase, public IAttackUnit {
    DESCRIBED(WeaponUnit, UnitBase)
    FIELD(eng::Handle<eng::Object>, m_WeaponTransform); // the barrel: it turns, and shoots forward
    FIELD(eng::Handle<eng::Object>, m_FireFrom); // its muzzle
    FIELD(eng::Handle<AnimatorController>, m_AnimatorController);
    FIELD(AnimationSettingId, m_FireAnimation);

public:
    /// The next shot flies that way; 0 is straight ahead. Limited to both sides.
    void AimManually(float yawDegrees);
    bool IsManualTargeting() const override { return m_ManualTargeting; }
    eng::Object& WeaponTransform() const { return *m_WeaponTransform; }
    eng::Vec3 GetFirePosition() const; // at the height where shots fly
    int BounceCount() const { return m_BounceCount; }

private:
    void OnUpdateInternal(float time) override;
    bool OnCooldown(float timeAfterFromCooldown) override;
    void AttackOnTarget(const EnemyBase* target) override;
    eng::Quat GetRotation() const override { return m_WeaponTransform->rotation(); }

    bool m_ManualTargeting = false; // since the last shot
    bool m_HasTarget = false;
};

} // namespace Corvane
