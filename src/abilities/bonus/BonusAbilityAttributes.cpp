/*
 * Gives a card's bonuses to a unit, a group or single attacks, and tells their values in its
 * details. The upgrade tier selects one list of providers, which both the shown values and, in
 * UseAbility, the applied bonuses come from.
 */
#include "abilities/bonus/BonusAbilityAttributes.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ICardEffects.h"
#include "engine/tasks/Join.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<BonusAbilityAttributes> Checked([](const BonusAbilityAttributes& card) {
    Mistakes mistakes;
    // Only the basic bonuses are looked at: a card whose bonuses are all in its upgrade tiers is
    // reported too.
    if (card.m_AttributeBonusProviders.empty() && card.m_ActivationAttackActions.empty())
        mistakes.emplace_back("gives nothing: it has no m_AttributeBonusProviders");
    if (card.m_Unit.IsEmpty() && card.m_GroupId.Id.isEmpty())
        mistakes.emplace_back("helps nobody: it has no m_Unit and no m_GroupId");
    return mistakes;
});

const CheckedClass<AttributeBonusProvider> CheckedBonuses([](const AttributeBonusProvider& bonuses) {
    return bonuses.Attrs.empty() ? Mistakes{"has no Attrs"} : Mistakes();
});

} // namespace

const std::vector<AttributeBonusProvider>& BonusAbilityAttributes::GetBonusProvidersForTier(int tier) const
{
    if (tier <= 0 || m_UpgradeTiers.empty())
        return m_AttributeBonusProviders;
    // Tiers count from 1, and those above the last use the last: with two tiers, tier 1 reads
    // entry 0 and tier 5 reads entry 1.
    return m_UpgradeTiers[std::min(static_cast<size_t>(tier), m_UpgradeTiers.size()) - 1].m_Providers;
}

ItemAttributes BonusAbilityAttributes::GetShownAttributes(int upgradeTier) const
{
    ItemAttributes shown;
    for (const AttributeBonusProvider& provider : GetBonusProvidersForTier(upgradeTier))
        for (const CardAttribute& item : provider.Attrs) // several attacks may get the same
            if (std::ranges::find(shown, item.Sid, &ItemAttribute::Sid) == shown.end())
                shown.push_back(item);
    // Copying to ItemAttribute drops ET and Text, which is why GetValueText looks the attribute up
    // again.
    return shown;
}

std::string BonusAbilityAttributes::GetValueText(const ItemAttribute& value, int upgradeTier) const
{
    for (const AttributeBonusProvider& provider : GetBonusProvidersForTier(upgradeTier))
        for (const CardAttribute& item : provider.Attrs) {
            if (!(item.Sid == value.Sid))
                continue;
            // The first match with ET off ends the search with an empty text. A match without its
            // own Text lets it go on to later ones.
            if (!item.ET)
                return "";
            if (!item.Text.GetTerm().empty())
                return item.Text.GetTranslationFormatted(
                    value.Sid->FormatData(value.Sid->GetDisplayPower(value.V), 1, {}));
        }
    return BonusAbilitySetting::GetValueText(value, upgradeTier);
}

eng::Task<> BonusAbilityAttributes::UseAbility(IContext& context) const
{
    auto& cards = context.Service<BonusAbilityService>();
    // Taken before the wait, because the service may be gone when the loads are done; the check
    // after it keeps `cards` from being used then.
    const eng::CancelToken life = eng::life(cards.lifeMark());
    std::vector<eng::Task<>> loads;
    for (const AttackActionSettingId& attack : m_ActivationAttackActions)
        loads.push_back(context.Service<ICardEffects>().LoadAttack(attack));
    co_await eng::all(std::move(loads));
    life.throwIfCancelled();
    // The bonuses must be in before BonusesChanged tells of them, and the attacks they switch on
    // are loaded by now.
    cards.Bonuses().Add(*this, GetUpgradeTier(context));
    context.Service<ICardEffects>().BonusesChanged(GetOwnerGuid());
}

} // namespace Corvane
