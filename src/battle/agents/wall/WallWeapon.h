#pragma once

#include "abilities/AbilityIds.h"
#include "battle/agents/AnimatorController.h"
#include "battle/agents/attacks/AttackCadence.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/effects/BattleEffects.h"
#include "castle/CastleIds.h"

namespace Corvane {

class GameAttackActionAgent;

/// A weapon that belongs to the wall. It shoots one of the wall's attacks whenever its cooldown is over.
class WallWeapon final : public eng::Component, public IAttackUnit {
    DESCRIBED(WallWeapon, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_FirePosition); // its muzzle
    FIELD(eng::Handle<eng::Object>, m_Visual); // what turns to its targets; may be none
    FIELD(eng::Handle<Corvane::AnimatorController>, m_AnimatorController); // may be none
    FIELD(AnimationSettingId, m_AttackAnimation);

public:
    /// The wall must have that attack, and live as long as this.
    void Initialize(IContext& context, GameAttackActionAgent& wall, const struct WallAttackSetup& setup,
        AttributeSettingId cooldown);
    void OnUpdate(float time);
    float CooldownShare() const { return m_Cadence.Share(); } // that has passed: 0 to 1
    const WallSkillSettingId& Skill() const { return m_Skill; } // whose attack it is

private:
    void Aim(float time);
    bool Shoot(float overdue);
    void AttackOnTarget(const EnemyBase* target) override;

    GameAttackActionAgent* m_Wall = nullptr;
    AttackActionSettingId m_Attack;
    WallSkillSettingId m_Skill;
    AttributeSettingId m_CooldownAttribute;
    BattleEffects m_Effects;
    AttackCadence m_Cadence;
    bool m_HasChosen = false; // whom the next shot is for
    eng::Handle<EnemyBase> m_Target; // may be none
};

} // namespace Corvane
