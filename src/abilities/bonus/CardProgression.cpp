/*
 * Counts the upgrades that each unit got from cards, and derives from them which cards may come
 * next. CardTaken feeds the counts, and IsEligible reads them together with the cards already in
 * the offer. Units seen with card level progression follow the level, elite and maximum rules of
 * HeroUpgradeProgression; others only have elite steps. The removal of plain upgrades works on a
 * finished list, after each card was tested alone.
 */
#include "abilities/bonus/CardProgression.h"

#include "abilities/bonus/ConditionBonusAbilityTier.h"

namespace Corvane {

namespace {

bool IsUpgrade(const BonusAbilitySetting& card)
{
    return card.GetSettingType() == BonusAbilitySettingType::AbilityAttribute && !card.GetUnit().IsEmpty();
}

/// The tier that its condition asks for. Unlike the one that players see it may be 0: so elite cards are
/// written that come without elite steps.
int RequiredTier(const BonusAbilitySetting& card)
{
    // Only a condition that is itself of this type is asked; otherwise the card's own tier counts.
    const auto* tier = dynamic_cast<const ConditionBonusAbilityTier*>(card.ActivationCondition.get());
    return tier ? tier->m_Tier : card.GetCardTier();
}

} // namespace

int HeroUpgradeProgression::GetEliteTier(int upgradeCount, int eliteInterval)
{
    // With an interval of 3, two upgrades make the next one the third, elite tier 1; five give
    // tier 2, and three give 0. The test for a positive interval comes first, since % by 0 is
    // undefined.
    const int next = upgradeCount + 1;
    return eliteInterval > 0 && next % eliteInterval == 0 ? next / eliteInterval : 0;
}

bool HeroUpgradeProgression::CanOffer(
    int tier, bool isElite, int upgradeCount, int eliteInterval, int pendingUpgrades)
{
    if (upgradeCount + pendingUpgrades >= MostUpgrades)
        return false;
    if (eliteInterval > 0) {
        // Leaves room before the elite step. With an interval of 4 and one upgrade, 3 are left to
        // the step, so max(1, 2) lets two cards of the unit into an offer. Right before the step
        // the limit is still 1.
        const int toNextElite = eliteInterval - upgradeCount % eliteInterval;
        if (pendingUpgrades >= std::max(1, toNextElite - 1))
            return false;
    }
    if (!isElite)
        return GetLevel(upgradeCount) >= tier;
    // The tier must match exactly, so an elite card of tier 0 fits only where the next upgrade is
    // no elite step.
    return tier == GetEliteTier(upgradeCount, eliteInterval);
}

void CardProgression::CardTaken(const BonusAbilitySetting& card)
{
    const eng::Guid unit = card.GetUnit().GetGuid();
    if (card.UsesCardLevelProgression())
        m_CardLevelUnits.insert(unit);
    if (IsUpgrade(card))
        ++m_UnitUpgradeCounts[unit];
}

int CardProgression::GetUnitUpgradeCount(const eng::Guid& unit) const
{
    const auto found = m_UnitUpgradeCounts.find(unit);
    return found == m_UnitUpgradeCounts.end() ? 0 : found->second;
}

int CardProgression::GetUnitMaxTier(const eng::Guid& unit) const
{
    // Five upgrades give level 5 / 4 + 1 = 2 to a unit with card levels.
    const int upgrades = GetUnitUpgradeCount(unit);
    if (m_CardLevelUnits.contains(unit))
        return HeroUpgradeProgression::GetLevel(upgrades);
    // Seven upgrades at an interval of 3 give 7 / 3 + 1 = 3. Without elite steps no tier is too
    // high.
    return m_EliteInterval > 0 ? upgrades / m_EliteInterval + 1 : INT32_MAX;
}

bool CardProgression::IsEliteUpgrade(const eng::Guid& unit) const
{
    const int upgrades = GetUnitUpgradeCount(unit);
    const bool isAtTheTop
        = m_CardLevelUnits.contains(unit) && upgrades >= HeroUpgradeProgression::MostUpgrades;
    return !isAtTheTop && HeroUpgradeProgression::GetEliteTier(upgrades, m_EliteInterval) > 0;
}

bool CardProgression::IsEligible(const BonusAbilitySetting& card, const BonusAbilities& offer) const
{
    if (!IsUpgrade(card))
        return !card.IsElite;
    const eng::Guid unit = card.GetUnit().GetGuid();
    if (card.IsExclusive && IsEliteUpgrade(unit))
        return false;
    if (!card.UsesCardLevelProgression())
        return !card.IsElite || IsEliteUpgrade(unit);
    // Upgrades of the same unit in this offer count as pending, though none of them is taken yet.
    const auto pending = std::ranges::count_if(offer, [&](const BonusAbilitySettingId& other) {
        return IsUpgrade(*other) && other->GetUnit().GetGuid() == unit;
    });
    return HeroUpgradeProgression::CanOffer(RequiredTier(card), card.IsElite, GetUnitUpgradeCount(unit),
        m_EliteInterval, static_cast<int>(pending));
}

void CardProgression::RemoveNormalUpgradesForUnitsWithEligibleElites(BonusAbilities& ready)
{
    // Collected first, because an elite card may stand behind the plain ones that it pushes out.
    // One without weight doesn't count, so its unit keeps its plain upgrades.
    std::unordered_set<eng::Guid> unitsWithElites;
    for (const BonusAbilitySettingId& card : ready)
        if (card->IsElite && card->RollWeight > 0)
            unitsWithElites.insert(card->GetUnit().GetGuid());
    std::erase_if(ready, [&](const BonusAbilitySettingId& card) {
        return IsUpgrade(*card) && !card->IsElite && unitsWithElites.contains(card->GetUnit().GetGuid());
    });
}

} // namespace Corvane
