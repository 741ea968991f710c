/*
 * Judges a battle by its damage list, crew share, aim and match data, and words the outcome as
 * translated sentences for the player. FindMistakes does the judging. GetLessons builds on it,
 * adds the advice that belongs to the worst enemy, and asks FindUpgrade whether savings could have
 * been spent. The functions keep nothing between calls: they read the figures afresh from the
 * context's services each time.
 */
#include "battle/hud/Mistake.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "framework/IContext.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

namespace {

// Damage without a unit counts towards the total but not for the heroes. The division drops the
// remainder: of 1,009 damage, heroes need 100. With no damage at all it compares 0 with 0 and
// answers true, so heroes aren't blamed then.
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

} // namespace

std::vector<Mistake> FindMistakes(IContext& battle, const MatchData& match)
{
    constexpr double Half = 0.5, Most = 0.7;
    constexpr size_t SomeCards = 2; // the weapon's, and one that could have been a hero
    const auto& information = battle.Service<BattleInformationService>();
    const double aim = information.GetAim().value_or(1);
    const size_t cards = battle.Service<BonusAbilityService>().GetRolledBonusAbilities().size();
    std::vector<Mistake> mistakes;
    // A crew that did more than 0.7 of the work hides the question of aim, so these two never
    // stand in the list together. A battle without an aim figure counts as 1 and passes.
    if (information.GetCrewShare() > Most)
        mistakes.push_back(Mistake::Crew);
    else if (aim < Half)
        mistakes.push_back(Mistake::Aim);
    // Independent of the check above, so heroes may follow either of the other mistakes, or stand
    // alone.
    if (cards >= SomeCards && (match.Heroes.empty() || !HaveHeroesHelped(information)))
        mistakes.push_back(Mistake::Heroes);
    return mistakes;
}

std::vector<std::string> GetLessons(IContext& battle, const MatchData& match)
{
    constexpr double Good = 0.7; // whoever follows enemies comes near 1
    std::vector<Mistake> mistakes = FindMistakes(battle, match);
    // A milder bar than the 0.5 in FindMistakes: an aim of 0.6 is no mistake there, yet is told
    // here when nothing else was found.
    if (mistakes.empty() && battle.Service<BattleInformationService>().GetAim().value_or(1) < Good)
        mistakes.push_back(Mistake::Aim); // not after victories: there it was good enough
    std::vector<std::string> lessons;
    for (const Mistake mistake : mistakes)
        lessons.push_back(LocalizedTermId(mistake == Mistake::Crew ? "LOSE_CREW"
                : mistake == Mistake::Aim                          ? "LOSE_AIM"
                                                                   : "LOSE_HEROES")
                .GetTranslation());
    // An enemy without a translated advice adds nothing, so no blank lesson gets into the list.
    if (match.WorstEnemy.IsValid(Report::Silent))
        if (std::string advice = match.WorstEnemy->EnemyAdvice.GetTranslation(); !advice.empty())
            lessons.push_back(std::move(advice));
    if (const auto upgrade = FindUpgrade(battle, match); upgrade && upgrade->HasSavings())
        lessons.push_back(LocalizedTermId("LOSE_SAVINGS").GetTranslation());
    return lessons;
}

std::optional<UpgradeAdvice> FindUpgrade(IContext& battle, const MatchData& match)
{
    const bool hasBroughtWeapon = match.MainUnitUid >= 0; // some arenas draw one
    IUpgradeAdvisor::Fighters fought;
    // Keeps the order of the damage list, and leaves out damage that no unit is named for.
    for (const BattleDamageEntry& entry : battle.Service<BattleInformationService>().GetSortedDamageInfo())
        if (!entry.Unit.IsEmpty())
            fought.push_back(entry.Unit);
    return battle.Service<IUpgradeAdvisor>().GetAdvice(hasBroughtWeapon, fought);
}

} // namespace Corvane
