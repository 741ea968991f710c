/*
 * Builds what a combatant needs to use an attack action: its attributes at the owner's level,
 * those derived from the owner's own, and its buffs. InitAttack stores the item and then calls
 * itself for the attacks which that action sets off, so one call builds the whole tree.
 * GetActionItem later finds items by guid.
 */
#include "battle/agents/attacks/AttackActionFactory.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "engine/base/Log.h"

namespace Corvane {

void AttackActionFactory::InitAttack(const AttackActionSettingId& action, const Owner& owner)
{
    // Settings of another class give null here too, and are logged like missing ones.
    const auto* setting = eng::as<const ProjectileAttackActionSetting>(action.GetSettings());
    if (!setting) {
        eng::logError("An attack action has no settings: " + action.ToString());
        return;
    }
    if (GetActionItem(action))
        return;
    AttributeGroupList groups = owner.Agent.Groups();
    groups.push_back({action.GetGuid()});
    // Stored before its sub-attacks are built: if A sets off B and B sets off A, the second call
    // for A finds it and stops. The unique_ptr keeps the address of an item while the list grows.
    m_AttackActionItems.push_back(std::make_unique<AttackActionItem>(
        AttackActionItem{*setting, owner.Common.GetActionAttributes(action), std::move(groups), {}, {}, {}}));
    AttackActionItem& item = *m_AttackActionItems.back();

    const int level = owner.Agent.GetUserLevel();
    // Uses item.Groups, as the local list has been moved from.
    item.Attributes.Initialize(setting->m_Attributes,
        GenerateItemAttributes(setting->m_GeneratedAttributes, item.Groups, owner), owner.Override, level);
    for (const AttackItem::Entry& entry : item.Attributes.Entries())
        item.AttributeValues.Add(*entry.Attribute, entry.Value);
    for (const BuffSetup& buff : setting->m_Buffs)
        item.Buffs.push_back(MakeBuff(buff, item.Groups, owner));
    for (const SubAttack* sub : setting->GetSubAttacks())
        if (sub->HasAction())
            InitAttack(sub->AttackId, owner);
}

BuffItem AttackActionFactory::MakeBuff(
    const BuffSetup& setup, const AttributeGroupList& groups, const Owner& owner)
{
    BuffItem item{&setup, {}};
    item.Attack.Initialize({}, GenerateItemAttributes(setup.AttackAttr, groups, owner), owner.Override,
        owner.Agent.GetUserLevel());
    return item;
}

ItemAttributes AttackActionFactory::GenerateItemAttributes(
    const std::vector<GenerateItemAttribute>& generated, const AttributeGroupList& groups, const Owner& owner)
{
    ItemAttributes attributes;
    for (const GenerateItemAttribute& from : generated) {
        const AttributeSettings& source = *from.SSid;
        ItemAttribute& attribute = attributes.emplace_back();
        attribute.Sid = from.TSid;
        // A factor of 0.5 on an owner's power of 40 gives the attack 20.
        attribute.V = from.V
            * owner.Service.GetAttributePower(
                source, owner.Agent.Attributes().Get(source), owner.Agent.Attributes(), groups);
    }
    return attributes;
}

const AttackActionItem* AttackActionFactory::GetActionItem(const AttackActionSettingId& action) const
{
    for (const auto& item : m_AttackActionItems)
        if (item->Setting.GetGuid() == action.GetGuid())
            return item.get();
    return nullptr;
}

} // namespace Corvane
