#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/units/IWeaponCharacter.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/units/WeaponManualInput.h"

namespace eng {
class Collider;
}

namespace Corvane {

class WeaponTrajectory;

/// The big weapon on the wall. It turns to enemies by itself, until the player aims it: then the next shot
/// goes where he wants. A character stands beside it, or holds it.
class WeaponUnit final : public UnitBase, public IAttackUnit, public IWeaponCharacter {
    DESCRIBED(WeaponUnit, UnitBase)
    FIELD(eng::Handle<eng::Object>, m_WeaponTransform); // the barrel: it turns, and shoots forward
    FIELD(eng::Handle<eng::Object>, m_FireFrom); // its muzzle; between both of a double weapon
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Barrels); // of a double weapon: their muzzles
    /// Share of the way from there to the middle at which shots truly fly: those of bows in both hands would
    /// pass an enemy on both sides.
    FIELD(float, m_ShotsToMiddle) = 0;
    FIELD(eng::Handle<AnimatorController>, m_AnimatorController);
    FIELD(AnimationSettingId, m_FireAnimation);
    FIELD(eng::Handle<WeaponTrajectory>, m_Trajectory); // may be none
    FIELD(eng::Handle<eng::Object>, m_CharacterDummy); // where the character stands
    FIELD(eng::Handle<eng::Object>, m_WeaponRoot); // what the character takes in his hands; may be none
    FIELD(int, m_WeaponSlotIndex) = 0; // where he holds it
    FIELD(float, m_AimHelp) = 2.2f; // units beside the player's line, in which it still goes for an enemy
    FIELD(bool, m_Throws) = false; // over everybody, to the place that the player points to

public:
    void Initialize(const UnitInventoryItem& card, IContext& context) override;
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override;
    void ResetUnit() override;
    /// The next shot flies that way, or to an enemy close by: thumbs hide what they point at. 0 is straight
    /// ahead; limited to both sides.
    void AimManually(float yawDegrees, float distance = 15); // units; for shots that are thrown
    bool IsManualTargeting() const override { return m_ManualTargeting; }
    bool DefendsWall() const { return m_IsAtAttacker; } // by the player's own hand
    eng::Object& WeaponTransform() const { return *m_WeaponTransform; }
    eng::Vec3 GetFirePosition() const { return GetFirePosition(*m_FireFrom); }
    AnimatorController* Crew() const override; // the character
    void UnloadCharacter() override;
    eng::Task<> LoadCharacter(CharacterSettingId character) override;

private:
    struct Aim {
        float Yaw, Distance;
        bool IsAtSomebody = false, IsAtAttacker = false;
    };
    Aim HelpToAim(Aim aim) const;
    /// What stops a shot on its way so far, enemies aside; may be none.
    const eng::Collider* FindObstacle(float yawDegrees, float distance) const;
    eng::Vec3 PredictHit(const EnemyBase& target) const; // at the weapon's height
    eng::Vec3 GetFirePosition(const eng::Object& muzzle) const; // at the height where shots fly
    void Fire(const AttackActionSettingId& attack, const eng::Object& muzzle, float timeAfterFromCooldown);
    void StopAiming();
    void HideTrajectory();
    bool CanUseManualFire() const; // now
    void OnUpdateInternal(float time) override;
    bool TurnTo(eng::Vec3 point, float time); // true once it points there
    bool IsReady() const override { return !m_IsTurning; }
    bool OnCooldown(float timeAfterFromCooldown) override;
    void AttackOnTarget(const EnemyBase* target) override;
    eng::Quat GetRotation() const override { return m_WeaponTransform->rotation(); }

    IContext* m_Context = nullptr;
    WeaponManualInput m_ManualInput;
    CharacterSettingId m_CharacterSettingId; // whom it shows or loads
    int m_CharacterLoad = 0; // the last one counts
    eng::Handle<eng::Object> m_Character;
    const eng::Object* m_FiredFrom = nullptr; // the muzzle of the last shot
    bool m_CanUseManualFire = false; // at the last frame: a drag ends one frame later than the right to it
    bool m_ManualTargeting = false; // since the last shot
    float m_AimDistance = 0; // from the muzzle
    bool m_IsAtSomebody = false; // or there is nobody whom a shot could reach
    bool m_IsAtAttacker = false; // the player aims at somebody who strikes the wall
    bool m_HasTarget = false;
    bool m_HasChosen = false; // whom the next shot is for
    bool m_IsTurning = false; // to him
};

} // namespace Corvane
