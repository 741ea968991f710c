#include "abilities/bonus/BonusAbilitySetting.h"

#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "cards/CardData.h"
#include "core/RomanString.h"

namespace Corvane {

namespace {

int TierOf(const Condition* condition)
{
    if (const auto* tier = dynamic_cast<const ConditionBonusAbilityTier*>(condition))
        return std::max(1, tier->m_Tier);
    int highest = 1;
    if (const auto* all = dynamic_cast<const ANDCondition*>(condition))
        for (const auto& operand : all->m_Operands)
            highest = std::max(highest, TierOf(operand.get()));
    return highest;
}

} // namespace

int BonusAbilitySetting::GetUpgradeTier(const IContext& context) const
{
    const auto* cards = context.UserData().Get<CardData>();
    return cards ? std::clamp(cards->GetBonusAbilityUpgradeTier(*this), 0, GetMaxUpgradeTier()) : 0;
}

std::string BonusAbilitySetting::GetCardDisplayName(int upgradeTier) const
{
    return upgradeTier < 1 ? GetItemName() : GetItemName() + " " + ToRomanString(upgradeTier + 1);
}

int BonusAbilitySetting::GetCardTier() const
{
    return TierOf(ActivationCondition.get());
}

const eng::AssetAddress& BonusAbilitySetting::GetOwnerIcon() const
{
    const UnitSettingId unit = GetUnit();
    return m_OwnerIcon.isEmpty() && unit.IsValid() ? unit->GetSprite() : m_OwnerIcon;
}

bool BonusAbilitySetting::UsesHeroSlot() const
{
    const UnitSettingId unit = GetUnit();
    return GetSettingType() == BonusAbilitySettingType::SpawnUnit && unit.IsValid()
        && unit->m_CardType == UnitCardType::Hero;
}

bool BonusAbilitySetting::UsesCardLevelProgression() const
{
    const UnitSettingId unit = GetUnit();
    return unit.IsValid()
        && (unit->m_CardType == UnitCardType::Hero || unit->m_CardType == UnitCardType::Weapon);
}

} // namespace Corvane
