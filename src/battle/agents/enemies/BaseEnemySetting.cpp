/*
 * Declares which members a BaseEnemySetting needs and gives a check of its attributes. The check
 * collects every mistake it finds instead of ending at the first. IsVital and Has serve it: one
 * picks the attributes that must be above 0, the other tells whether an attribute is there at all.
 */
#include "battle/agents/enemies/BaseEnemySetting.h"

#include "battle/GameplayCommonSetting.h"
#include "engine/data/Format.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

const NamedByOthers<BaseEnemySetting> Named;
const OwnMembers<BaseEnemySetting> Own{"EnemyName"};
const NeededMembers<BaseEnemySetting> Needed{"Template", "EnemyName"};

/// What it lives on, and how fast it comes: without that a battle never ends.
bool IsVital(const AttributeSettingId& attribute, const BaseEnemySetting& enemy)
{
    // Without a common setting only the enemy's own Resources make an attribute vital.
    const auto* common = SettingsManager::Get<GameplayCommonSetting>();
    return (common && attribute == common->MoveSpeedAttributeId)
        || std::ranges::count(enemy.AttributeData.Resources, attribute, &ResourceSetup::Attr) > 0;
}

bool Has(const AttributeAgentSetting& data, const AttributeSettingId& attribute)
{
    // A generated attribute counts as present too, but its value isn't among those checked for
    // being above 0.
    return std::ranges::count(data.Attributes, attribute, &ItemAttribute::Sid) > 0
        || std::ranges::count(data.GenerateAttributes, attribute, &GenerateItemAttribute::TSid) > 0;
}

const CheckedClass<BaseEnemySetting> Checked([](const BaseEnemySetting& enemy) {
    Mistakes mistakes;
    for (const ItemAttribute& attribute : enemy.AttributeData.Attributes)
        if (attribute.V <= 0 && IsVital(attribute.Sid, enemy))
            mistakes.push_back("has " + eng::format("{0}", attribute.V) + " " + attribute.Sid.ToString()
                + ": it must be more than 0");
    for (const ResourceSetup& resource : enemy.AttributeData.Resources)
        if (!Has(enemy.AttributeData, resource.Attr))
            mistakes.push_back(
                "has no " + resource.Attr.ToString() + " among its Attributes: its Resources need it");
    const auto* common = SettingsManager::Get<GameplayCommonSetting>();
    // An enemy without an AttackActionId may lack the move speed, since it needn't come to attack.
    if (common && !common->MoveSpeedAttributeId.IsEmpty() && !enemy.AttackActionId.IsEmpty()
        && !Has(enemy.AttributeData, common->MoveSpeedAttributeId))
        mistakes.push_back("has no " + common->MoveSpeedAttributeId.ToString()
            + " among its Attributes: it never comes to attack");
    return mistakes;
});

} // namespace

} // namespace Corvane
