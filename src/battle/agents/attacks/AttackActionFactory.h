#pragma once

#include "abilities/attributes/AttributeAgent.h"
#include "abilities/buffs/Buff.h"
#include "battle/BattleIds.h"

#include <memory>

namespace Corvane {

class AttributeSystemService;
class GameplayCommonSetting;
class ProjectileAttackActionSetting;
struct AttackActionSetupAttributes;

/// One attack action as one combatant has it.
struct AttackActionItem {
    const ProjectileAttackActionSetting& Setting;
    const AttackActionSetupAttributes& Figures;
    AttributeGroupList Groups; // those of the combatant, and the action itself
    AttackItem Attributes;
    AttributeSet AttributeValues; // the same, found by their index
    std::vector<BuffItem> Buffs;
};

/// The attack actions of one combatant, with all that they can set off.
class AttackActionFactory {
public:
    struct Owner {
        AttributeAgent& Agent;
        AttributeSystemService& Service;
        const GameplayCommonSetting& Common;
        const IAttributeOverride* Override = nullptr;
    };
    /// An action is built once, which also ends circles of attacks that set each other off.
    void InitAttack(const AttackActionSettingId& action, const Owner& owner);
    const AttackActionItem* GetActionItem(const AttackActionSettingId& action) const; // none: not built
    void Clear() { m_AttackActionItems.clear(); }
    static BuffItem MakeBuff(const BuffSetup& setup, const AttributeGroupList& groups, const Owner& owner);

private:
    static ItemAttributes GenerateItemAttributes(const std::vector<GenerateItemAttribute>& generated,
        const AttributeGroupList& groups, const Owner& owner);

    std::vector<std::unique_ptr<AttackActionItem>> m_AttackActionItems;
};

} // namespace Corvane
