/*
 * Reads single figures of a main attack off a ModelFighter that is built from a card or a feature
 * at a given level. An attribute that the attack lists is read from the attack, else from the
 * combatant.
 */
#include "cards/estimates/ShownFigures.h"

#include "abilities/attributes/AttributeAttackInfo.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/features/AttackFeatureSetting.h"
#include "cards/BaseUnitSetting.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

ShownFigures::ShownFigures(IContext& context, const UnitInventoryItem& card, int levelsAbove)
    : m_Attack(UnitSettingId(card.GetSettingsID().GetGuid())->AttackActionId)
    , m_Agent(context, card, levelsAbove)
{
}

ShownFigures::ShownFigures(IContext& context, const AttackFeatureSetting& feature, int level)
    : m_Attack(feature.MainAttackAction)
    , m_Agent(context, feature, level)
{
}

double ShownFigures::Get(const AttributeSettingId& attribute) const
{
    const bool isOfAttack = m_Attack.IsValid()
        && std::ranges::find(m_Attack->m_Attributes, attribute, &ItemAttribute::Sid)
            != m_Attack->m_Attributes.end();
    if (!isOfAttack)
        return m_Agent.GetAgentAttributePower(attribute);
    const double power = m_Agent.GetItemAttributePower(m_Attack, attribute);
    const auto* damage = eng::as<const ResourceAttributeSettings>(attribute.GetSettings());
    if (!damage)
        return power;
    // Hits also have the bonuses of the combatant itself, as those from the player's gear.
    const double base = m_Agent.GetActionItem(m_Attack)->AttributeValues.Get(*damage);
    // Only what the combatant's effects add to the base is taken, since the power is counted
    // already. With a power of 120 and a base of 100 that they raise to 130, this gives 120 + 30 =
    // 150: the two kinds of bonus add up and don't multiply each other.
    return power + ApplyEffects(damage->GetEffectAttributes(), m_Agent.GetAttributeAgent().Attributes(), base)
        - base;
}

double ShownFigures::GetBeamTime() const
{
    const AttackActionItem* action = m_Agent.GetActionItem(m_Attack);
    if (!action || !action->Setting.UseCooldownAfterHitCount)
        return 0;
    const AttackFigures beam = m_Agent.GetFigures(*action);
    // Ten hits, one each 0.2 seconds, make 2 seconds.
    return static_cast<double>(beam.HitInterval) * beam.HitCount;
}

double GetTrapDamage(IContext& context, const UnitInventoryItem& card, int levelsAbove)
{
    const BaseUnitSetting& trap = *UnitSettingId(card.GetSettingsID().GetGuid());
    // The trap's element decides which damage attribute is read.
    return ShownFigures(context, card, levelsAbove)
        .Get(context.Settings<GameplayCommonSetting>().GetAttackAttrByElement(trap.m_ElementType));
}

} // namespace Corvane
