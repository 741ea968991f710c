/*
 * Hands the unit and its count attribute to ICardEffects, whose task the caller awaits.
 */
#include "abilities/bonus/BonusAbilitySpawnUnit.h"

#include "abilities/bonus/ICardEffects.h"

namespace Corvane {

eng::Task<> BonusAbilitySpawnUnit::UseAbility(IContext& context) const
{
    return context.Service<ICardEffects>().SpawnUnit(m_Unit, m_UnitCountAttributeId);
}

} // namespace Corvane
