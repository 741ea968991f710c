#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/units/UnitBase.h"

namespace Corvane {

/// A unit with a body. It turns to its target, and begins to draw early enough for the shot to leave when the
/// attack's animation looses it.
class HeroBase : public UnitBase {
    DESCRIBED(HeroBase, UnitBase)
    FIELD(eng::Handle<eng::Object>, m_Visual); // what turns
    FIELD(eng::Handle<eng::Object>, m_FireFrom); // its muzzle
    FIELD(eng::Handle<eng::Object>, m_InHand); // an arrow that leaves with the shot; may be none
    FIELD(eng::Handle<AnimatorController>, m_AnimatorController);
    FIELD(AnimationSettingId, m_AttackAnimation);
    FIELD(float, m_DrawTime) = 0.3f; // seconds of the attack's animation until it looses the shot
    FIELD(float, m_RotationDuration) = 0.2f; // seconds of a turn

public:
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override;
    AnimatorController* Crew() const override { return m_AnimatorController.get(); }

protected:
    void OnUpdateInternal(float time) override;
    void TurnTo(eng::Vec3 direction); // its height doesn't count
    void ShowShot(); // as it leaves the muzzle
    bool IsDrawn() const { return m_IsDrawn; } // at the present target
    eng::Vec3 Muzzle() const { return m_FireFrom ? m_FireFrom->position() : GetPosition(); }

private:
    void Turn(float time);
    void Draw(float seconds);

    eng::Quat m_WantedRotation{1, 0, 0, 0};
    float m_TurnTime = 0; // seconds until it looks there
    float m_DrawnFor = 0; // seconds since it began to draw
    bool m_IsDrawn = false;
};

} // namespace Corvane
