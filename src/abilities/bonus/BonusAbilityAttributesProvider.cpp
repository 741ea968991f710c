#include "abilities/bonus/BonusAbilityAttributesProvider.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "abilities/bonus/BonusAbilityAttributes.h"

namespace Corvane {

namespace {

/// What a new bonus adds to those before, wherever they come from. Reductions of a multiplier act one after
/// the other: twice -20% is -36%, so that nothing ever reaches 0. Enemies whose health has grown tenfold with
/// their stage lose a fifth of all that.
double Added(const AttributeSettings& attribute, double before, double power)
{
    const bool compounds = attribute.AttributeStackingType() == AttributeCalculationType::Multiply;
    return compounds && power < 0 ? power * std::abs(before + 1) : power;
}

} // namespace

void BonusAbilityAttributesProvider::Add(const BonusAbilityAttributes& card, int upgradeTier)
{
    const eng::Guid& owner = card.GetOwnerGuid();
    for (const AttributeBonusProvider& bonus : card.GetBonusProvidersForTier(upgradeTier)) {
        const eng::Guid& group = bonus.m_AttackActionId.IsEmpty() ? owner : bonus.m_AttackActionId.GetGuid();
        const auto [entry, isNew] = m_GroupAttributes.try_emplace(group);
        AttributeProvider& provider = entry->second;
        if (isNew) {
            provider.Initialize(AttributeGroupId{group});
            Service<AttributeSystemService>().RegisterProvider(provider);
        }
        for (const ItemAttribute& item : bonus.Attrs) {
            const AttributeSettings& attribute = *item.Sid;
            const double before = Service<AttributeSystemService>().GetGroupsAttributePower(
                attribute, {AttributeGroupId{group}});
            provider.AddPower(attribute, Added(attribute, before, attribute.GeneratePower(1, item.V)));
        }
    }
}

void BonusAbilityAttributesProvider::Clear()
{
    for (const auto& [group, provider] : m_GroupAttributes)
        Service<AttributeSystemService>().UnRegisterProvider(provider);
    m_GroupAttributes.clear();
}

} // namespace Corvane
