#pragma once

#include "abilities/buffs/BuffAgent.h"
#include "battle/agents/attacks/AttackActionFactory.h"
#include "battle/agents/projectiles/ProjectileSetup.h"

#include <memory>

namespace Corvane {

class AttackActionInfo;
class AttackActionService;
class AttackSequence;
class GameplayCommonSetting;
class IContext;
class UnitInventoryItem;

/// The attack engine of one combatant: its stats and resources, its buffs, what it can attack with. Attacks
/// leave and reach the combatant through it.
class GameAttackActionAgent {
public:
    GameAttackActionAgent();
    GameAttackActionAgent(const GameAttackActionAgent&) = delete;
    GameAttackActionAgent& operator=(const GameAttackActionAgent&) = delete;
    ~GameAttackActionAgent();

    enum class Use { Battle, OnlyFigures }; // the second for screens that show them: it can't attack
    void Initialize(IContext& context, Use use = Use::Battle);

    // --- one of these once, after Initialize
    void InitEnemy(const EnemySettingId& enemy);
    void InitUnit(const UnitInventoryItem& unit, int unitLevelAdd = 0);
    struct Setup {
        AttackOwner Side;
        const AttributeAgentSetting& Attributes;
        std::vector<eng::Guid> Groups; // beside that of the attributes: who else's bonuses it gets
        eng::Guid Owner;
        const IAttributeOverride* Override = nullptr; // only for the call
        int Level = 1;
        std::unique_ptr<AttributeAgent> Agent{}; // none: the common one
    };
    void Init(Setup setup);

    /// Actions without settings are left out.
    void InitAdditionalAttack(
        const AttackActionSettingId& action, const IAttributeOverride* attrOverride = nullptr);

    void ResetAgent(); // full resources, no buffs, nothing to shoot again and no target
    void Rest(); // it has left the field: gives back all that it has borrowed
    void OnUpdate(float time, float timeMultiplier = 1); // seconds; the multiplier slows its attacks
    void DeInitialize();

    // --- figures; an empty id is 0
    double GetAgentAttributePower(const AttributeSettingId& attribute) const;
    double GetItemAttributePower(const AttackActionSettingId& action,
        const AttributeSettingId& attribute) const; // throws for an unknown action
    double GetItemAttributePower(const AttackActionItem& action, const AttributeSettingId& attribute) const;
    AttackFigures GetFigures(const AttackActionItem& action) const;
    AttackFigures GetFigures(const AttackActionSettingId& action) const; // all 0 for an unknown action
    const AttackActionItem* GetActionItem(const AttackActionSettingId& action) const
    {
        return m_AttackActionFactory.GetActionItem(action);
    }

    AttributeAgent& GetAttributeAgent() { return *m_AttributeAgent; }
    const AttributeAgent& GetAttributeAgent() const { return *m_AttributeAgent; }
    BuffAgent& GetBuffAgent() { return m_BuffAgent; }
    AttackSequence& Attacks() { return *m_Attacks; }
    const AttackSequence& Attacks() const { return *m_Attacks; }
    AttackOwner OwnerType() const { return m_OwnerType; }
    bool IsAlive() const { return m_AttributeAgent && m_AttributeAgent->IsAlive(); }

    // --- attacking
    /// None for an action that this combatant hasn't. Give it back after use.
    AttackActionInfo* CreateAttackInfo(const AttackActionSettingId& action, float damageMultiplier = 1);
    AttackActionInfo& CreateAttackInfo(const AttackActionItem& action, float damageMultiplier,
        int actionGroupId, bool isManualAttack); // 0: a new group
    void ReturnAttackInfo(AttackActionInfo& info);
    void Buff(GameAttackActionAgent& target, const BuffSetup& setup); // without an attack

    // --- being attacked
    bool IgnoreDamage = false; // no damage, no buffs, nothing
    bool ApplyDamage(AttackActionInfo& attack); // false: dodged, or nothing can hurt it now
    void ApplyBuff(const BuffAttackInfo& buffs, const AttackMetaData& attack);
    /// Past dodging and defence. `by`: whose deed it is; none: its own.
    void DirectResourceEffect(
        const ResourceGroupId& resource, double change, GameAttackActionAgent* by = nullptr);
    /// What the attack would do to it: negative for damage.
    double GetDamagePower(const AttackActionInfo& attack) const;

    const eng::LifeMark& lifeMark() const { return m_Life; }

private:
    AttackActionFactory m_AttackActionFactory;
    std::unique_ptr<AttributeAgent> m_AttributeAgent;
    BuffAgent m_BuffAgent;
    std::unique_ptr<AttackSequence> m_Attacks;
    AttributeGroupList m_AgentAttributeGroups;
    AttackOwner m_OwnerType = AttackOwner::None;
    AttributeSystemService* m_AttributeSystemService = nullptr;
    AttackActionService* m_AttackActionService = nullptr;
    BuffSystemService* m_BuffSystemService = nullptr;
    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    eng::LifeMark m_Life;
};

} // namespace Corvane
