#include "battle/hud/Mistake.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "framework/IContext.h"

namespace Corvane {

namespace {

struct Shares {
    int64_t All = 0, Heroes = 0; // of the damage
};

Shares SharesOf(const BattleInformationService& battle)
{
    Shares shares;
    for (const BattleDamageEntry& entry : battle.GetSortedDamageInfo()) {
        const UnitCardType kind = entry.Unit.IsEmpty() ? UnitCardType::None : entry.Unit->m_CardType;
        shares.All += entry.TotalDamage;
        shares.Heroes += kind == UnitCardType::Hero ? entry.TotalDamage : 0;
    }
    return shares;
}

/// False after a run too short to tell.
bool HasLeftItToTheCrew(const BattleInformationService& battle)
{
    constexpr int Some = 5, OneOf = 5;
    const int kills = battle.GetCombatTotals().EnemiesDefeated;
    return kills >= Some && battle.GetAimedKills() <= kills / OneOf;
}

} // namespace

Mistake FindMistake(IContext& battle, const MatchData& match)
{
    constexpr int OneOf = 10;
    constexpr double Half = 0.5;
    constexpr size_t SomeCards = 2; // the weapon's, and one that could have been a hero
    const auto& information = battle.Service<BattleInformationService>();
    if (information.GetAim() < Half)
        return Mistake::Aim;
    if (HasLeftItToTheCrew(information))
        return Mistake::Crew;
    const Shares shares = SharesOf(information);
    const size_t cards = battle.Service<BonusAbilityService>().GetRolledBonusAbilities().size();
    const bool haveHeroesHelped = !match.Heroes.empty() && shares.Heroes >= shares.All / OneOf;
    return cards >= SomeCards && !haveHeroesHelped ? Mistake::Heroes : Mistake::None;
}

} // namespace Corvane
