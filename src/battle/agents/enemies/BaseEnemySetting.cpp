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
    const auto* common = SettingsManager::Get<GameplayCommonSetting>();
    return (common && attribute == common->MoveSpeedAttributeId)
        || std::ranges::count(enemy.AttributeData.Resources, attribute, &ResourceSetup::Attr) > 0;
}

const CheckedClass<BaseEnemySetting> Checked([](const BaseEnemySetting& enemy) {
    Mistakes mistakes;
    for (const ItemAttribute& attribute : enemy.AttributeData.Attributes)
        if (attribute.V <= 0 && IsVital(attribute.Sid, enemy))
            mistakes.push_back("has " + eng::format("{0}", attribute.V) + " " + attribute.Sid.ToString()
                + ": it must be more than 0");
    return mistakes;
});

} // namespace

} // namespace Corvane
