/*
 * Walks breadth-first from one attack through its sub-attacks, with the result list serving as the
 * work queue. An id that is invalid, or whose settings are of another type, is dropped together
 * with whatever lies behind it. The check for slow devices stands apart from this and answers no
 * where there is no performance service.
 */
#include "battle/pools/PreloadedAttacks.h"

#include "abilities/attributes/AttributeSettings.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "device/IPerformanceService.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

bool ShouldPreload(const SubAttack& attack)
{
    if (!attack.HasAction())
        return false;
    // A condition lets the attack in even if an attribute is named as well.
    return attack.ActivateCondition || attack.ActivateAttributeId.IsEmpty()
        || attack.ActivateAttributeId->GetEffectAttributes().empty();
}

} // namespace

std::vector<const ProjectileAttackActionSetting*> GetPreloadedAttacks(const AttackActionSettingId& attack)
{
    std::vector<const ProjectileAttackActionSetting*> attacks;
    const auto add = [&attacks](const AttackActionSettingId& id) {
        const auto* setting
            = id.IsValid() ? eng::as<const ProjectileAttackActionSetting>(id.GetSettings()) : nullptr;
        // This test also ends the walk when attacks set each other off in a circle.
        if (setting && std::find(attacks.begin(), attacks.end(), setting) == attacks.end())
            attacks.push_back(setting);
    };
    add(attack);
    for (size_t i = 0; i < attacks.size(); ++i) { // it grows meanwhile
        const ProjectileAttackActionSetting& setting = *attacks[i];
        for (const SubAttack* sub : setting.GetSubAttacks())
            if (ShouldPreload(*sub))
                add(sub->AttackId);
    }
    return attacks;
}

bool IsSlowDevice(IContext& context)
{
    const auto* performance = context.Services().Get<IPerformanceService>();
    return performance && performance->Details() == PerformanceDetails::Low;
}

} // namespace Corvane
