#include "battle/hud/Mistake.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

bool HaveHeroesHelped(const BattleInformationService& battle)
{
    constexpr int OneOf = 10;
    int64_t all = 0, byHeroes = 0;
    for (const BattleDamageEntry& entry : battle.GetSortedDamageInfo()) {
        all += entry.TotalDamage;
        if (!entry.Unit.IsEmpty() && entry.Unit->m_CardType == UnitCardType::Hero)
            byHeroes += entry.TotalDamage;
    }
    return byHeroes >= all / OneOf;
}

/// False after a run too short to tell.
bool HasLeftItToTheCrew(const BattleInformationService& battle)
{
    constexpr int Some = 5, OneOf = 5;
    const int kills = battle.GetCombatTotals().EnemiesDefeated;
    return kills >= Some && battle.GetAimedKills() <= kills / OneOf;
}

} // namespace

bool HasSavings(const std::optional<UpgradeAdvice>& advice)
{
    constexpr int Many = 5;
    return advice && advice->TimesPaid >= Many;
}

Mistake FindMistake(IContext& battle, const MatchData& match)
{
    constexpr double Most = 0.7; // whoever follows enemies comes near 1
    constexpr size_t SomeCards = 2; // the weapon's, and one that could have been a hero
    const auto& information = battle.Service<BattleInformationService>();
    if (information.GetAim().value_or(1) < Most)
        return Mistake::Aim;
    if (HasLeftItToTheCrew(information))
        return Mistake::Crew;
    const size_t cards = battle.Service<BonusAbilityService>().GetRolledBonusAbilities().size();
    const bool hadHelp = !match.Heroes.empty() && HaveHeroesHelped(information);
    return cards >= SomeCards && !hadHelp ? Mistake::Heroes : Mistake::None;
}

} // namespace Corvane
