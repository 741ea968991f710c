/*
 * Shows the attributes of the card's attack and, when the card is used, passes that attack to
 * ICardEffects to act on the wall.
 */
#include "abilities/bonus/BonusAbilityAttackItem.h"

#include "abilities/bonus/ICardEffects.h"
#include "battle/agents/attacks/AttackActionSetting.h"

namespace Corvane {

ItemAttributes BonusAbilityAttackItem::GetShownAttributes(int) const
{
    return AttackActionId->m_Attributes;
}

eng::Task<> BonusAbilityAttackItem::UseAbility(IContext& context) const
{
    return context.Service<ICardEffects>().HitWall(AttackActionId);
}

} // namespace Corvane
