/*
 * Hits whoever is in its volume at each cooldown, with the first attack or, once lit, the second.
 * Spawn keeps the hit colliders off until m_DryTimer has run out; then a shot can reach OnHitBy,
 * which lights the pool and turns them off again. Only Spawn puts the fire out, so ResetUnit
 * leaves it burning.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// A pool of oil. A shot of the right element sets it on fire: then it does what its second attack says.
class TrapOil final : public TrapBase {
    DESCRIBED(TrapOil, TrapBase)
    FIELD(eng::Handle<eng::Object>, m_FireVisual);
    FIELD(float, m_WaitForFireColliderActivation) = 1; // seconds in which nothing lights it

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        TrapBase::Spawn(spawnIndex, place, owner);
        m_IsOnFire = false;
        m_FireVisual->setActive(false);
        m_DryTimer = m_WaitForFireColliderActivation;
        SetCollidersActive(m_DryTimer <= 0);
    }

    void OnUpdateInternal(float time) override
    {
        // Without this the colliders would come on again in the frame after it was lit.
        if (m_DryTimer <= 0)
            return;
        m_DryTimer -= time;
        if (m_DryTimer <= 0)
            SetCollidersActive(true);
    }

    void UpdateAttributes() override // it may grow
    {
        TrapBase::UpdateAttributes();
        const auto size = static_cast<float>(
            AttackActionAgent().GetAgentAttributePower(Common().UnitAreaSizeAttributeId));
        // It grows in the ground plane only: 3 gives {3, 1, 3}. Zero or less keeps the present
        // scale.
        if (size > 0)
            object().setLocalScale({size, 1, size});
    }

    bool OnCooldown(float) override
    {
        const AttackActionSettingId& attack
            = m_IsOnFire ? UnitSetting().SecondaryAttackId : UnitSetting().AttackActionId;
        const Enemies inside = FindInVolume();
        Hit(inside, attack);
        if (!inside.empty())
            PlayAttackEffects(attack);
        return true;
    }

    bool OnHitBy(AttackActionInfo& attack) override
    {
        const AttributeSettingId element = Common().GetAttackAttrByElement(UnitSetting().ActivateByElement);
        const auto& carried = attack.AttributeAttackInfo.AttackAttributes;
        // One matching attribute among several is enough.
        if (std::ranges::find(carried, element.GetSettings(), &AttributeAttackInfo::Attack::Attribute)
            != carried.end()) {
            m_IsOnFire = true;
            m_FireVisual->setActive(true);
            // Nothing more has to light it, and IsValidTarget refuses it from now on.
            SetCollidersActive(false);
        }
        return false; // shots fly on
    }
    bool OnIsValidTarget() const override { return !m_IsOnFire; }

    bool m_IsOnFire = false;
    float m_DryTimer = 0; // seconds until it can burn
};

} // namespace Corvane
