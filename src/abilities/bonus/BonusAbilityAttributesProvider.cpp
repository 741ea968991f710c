#include "abilities/bonus/BonusAbilityAttributesProvider.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/bonus/BonusAbilityAttributes.h"

namespace Corvane {

namespace {

/// What a bonus adds to those before, wherever they come from. Reductions of a multiplier act one after the
/// other: twice -20% is -36%, so that nothing ever reaches 0. Enemies whose health has grown tenfold with
/// their stage lose a fifth of all that. Raises add up, but what reductions have made smaller they raise by
/// its share.
double Added(const AttributeSettings& attribute, double before, double power)
{
    const bool compounds = attribute.AttributeStackingType() == AttributeCalculationType::Multiply;
    return compounds && (power < 0 || before < 0) ? power * std::abs(before + 1) : power;
}

} // namespace

void BonusAbilityAttributesProvider::Add(const BonusAbilityAttributes& card, int upgradeTier)
{
    const eng::Guid& owner = card.GetOwnerGuid();
    for (const AttributeBonusProvider& bonus : card.GetBonusProvidersForTier(upgradeTier))
        for (const ItemAttribute& item : bonus.Attrs)
            m_Bonuses.push_back({bonus.m_AttackActionId.IsEmpty() ? owner : bonus.m_AttackActionId.GetGuid(),
                item.Sid.GetSettings(), item.Sid->GeneratePower(1, item.V)});
    Update();
}

/// Raises first: so cards bring the same in whatever order they were taken.
void BonusAbilityAttributesProvider::Update()
{
    for (auto& [group, provider] : m_GroupAttributes)
        provider.Initialize(AttributeGroupId{group});
    for (const bool raises : {true, false})
        for (const Bonus& bonus : m_Bonuses)
            if ((bonus.Power > 0) == raises)
                AddBonus(bonus);
}

void BonusAbilityAttributesProvider::AddBonus(const Bonus& bonus)
{
    const AttributeGroupId group{bonus.Group};
    auto& attributes = Service<AttributeSystemService>();
    const auto [entry, isNew] = m_GroupAttributes.try_emplace(bonus.Group);
    if (isNew) {
        entry->second.Initialize(group);
        attributes.RegisterProvider(entry->second);
    }
    const double before = attributes.GetGroupsAttributePower(*bonus.Attribute, {group});
    entry->second.AddPower(*bonus.Attribute, Added(*bonus.Attribute, before, bonus.Power));
}

void BonusAbilityAttributesProvider::Clear()
{
    for (const auto& [group, provider] : m_GroupAttributes)
        Service<AttributeSystemService>().UnRegisterProvider(provider);
    m_GroupAttributes.clear();
    m_Bonuses.clear();
}

} // namespace Corvane
