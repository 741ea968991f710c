#include "abilities/bonus/BonusAbilitySpawnUnit.h"

#include "abilities/bonus/ICardEffects.h"

namespace Corvane {

std::string BonusAbilitySpawnUnit::GetEffectText(int) const
{
    return m_Description.GetTranslationFormatted(m_Unit->GetItemName());
}

eng::Task<> BonusAbilitySpawnUnit::UseAbility(IContext& context) const
{
    return context.Services().Require<ICardEffects>()->SpawnUnit(m_Unit);
}

} // namespace Corvane
