/*
 * Waits in OnUpdateInternal for an enemy that SetsOff accepts, counts the fuse down, then bursts
 * once and is killed. The attack doesn't go through OnCooldown, where TrapBase merely returns
 * true. Spawn sets the fuse and m_IsActivated back, as the unit is used again.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// Bursts a moment after the first enemy has come near, whoever is there then. Its own range tells how near,
/// that of its attack how far it bursts; its cooldown is the fuse.
class TrapMine final : public TrapBase {
    DESCRIBED(TrapMine, TrapBase)

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        TrapBase::Spawn(spawnIndex, place, owner);
        const GameplayCommonSetting& common = Common();
        const auto power = [this](const AttributeSettingId& attribute) {
            return static_cast<float>(AttackActionAgent().GetAgentAttributePower(attribute));
        };
        // Read after the base's Spawn has reset the agent. Fuse and searching radius then stay for
        // this life, whatever cards come; the burst's radius is taken from Figures, which follow
        // them.
        m_ActivationCooldownTimer = power(common.GetCooldownAttrByElement(UnitSetting().m_ElementType));
        m_SearchingRadius
            = power(common.GetActionAttributes(UnitSetting().AttackActionId).AttackRadiusMaxAttributeId);
        m_IsActivated = false;
    }

    void OnUpdateInternal(float time) override
    {
        if (!m_IsActivated) {
            m_IsActivated = std::ranges::any_of(
                FindAround(m_SearchingRadius), [this](const EnemyBase* enemy) { return SetsOff(*enemy); });
            if (m_IsActivated)
                ShowAttack();
            // The fuse begins to run in the next frame.
            return;
        }
        m_ActivationCooldownTimer -= time;
        if (m_ActivationCooldownTimer < 0)
            Burst();
    }

    bool SetsOff(const EnemyBase& enemy) const
    {
        const TargetGroundLevelType level = enemy.EnemySetting().GroundLevel;
        const int reached = static_cast<int>(Attack().GroundLevelType);
        // Every bit of the enemy's level must be among those reached: 01 against 11 leaves 0 and
        // sets it off, 11 against 01 leaves 10 and doesn't. All passes regardless.
        return level == TargetGroundLevelType::All || (static_cast<int>(level) & ~reached) == 0;
    }

    void Burst()
    {
        // A new search: who has left is spared, who came since is hit. With nobody there Hit does
        // nothing, but the effects below still play.
        Hit(FindAround(Figures().AttackRadiusMax), UnitSetting().AttackActionId);
        PlayAttackEffects(UnitSetting().AttackActionId);
        Effects().Spawn(Attack().EndOfLife, GetPosition());
        Effects().Feel(Attack().EndOfLifeFeelActionId, {.Position = GetPosition()});
        Kill();
    }

    const ProjectileAttackActionSetting& Attack() const
    {
        return AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
    }

    float m_ActivationCooldownTimer = 0; // seconds until it bursts, once it is activated
    float m_SearchingRadius = 0;
    bool m_IsActivated = false;
};

} // namespace Corvane
