/*
 * Draws what lies on minigame boards and makes weighted picks. DrawReward seeds a generator from
 * the board's seed and the place, so callers can draw a board again instead of saving its
 * contents; they keep only the seed and the bits of skipped heroes. PickPlace stands apart from
 * this and uses the generator it is given.
 */
#include "minigames/core/MiniGameRewards.h"

#include "engine/base/Error.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

#include <limits>

namespace Corvane {

namespace {

const CheckedNumbers<MiniGameRewards> Shares(NumberRange::Share, {"UnitCardsProbability"});
const CheckedClass<MiniGameRewards> Checked([](const MiniGameRewards& rewards) {
    const bool hasNone = rewards.ItemRewards.empty() && rewards.ItemGroupRewards.empty();
    return hasNone && !rewards.Rarity.IsEmpty() // the wheel's multiplier needs none
        ? Mistakes{"has no ItemRewards: they lie there where no hero can be won"}
        : Mistakes();
});

/// Spread over all bits, so that neighbours have nothing in common.
eng::Generator RandomOf(int boardSeed, size_t place)
{
    // Place 2 skips two values of the board's generator, and the third seeds its own. A place's
    // draws thus don't depend on which others were drawn before.
    eng::Generator seeds(static_cast<uint32_t>(boardSeed));
    for (size_t i = 0; i < place; ++i)
        seeds.bits();
    return eng::Generator(static_cast<uint32_t>(seeds.bits()));
}

// Heroes that can't be won are included. A unit that is listed twice has twice the chance, and one
// without a matching hero adds nothing.
std::vector<HeroCard> Candidates(const MiniGameRewards& rewards, const std::vector<HeroCard>& heroes)
{
    if (rewards.UnitCardPossibleRewards.empty())
        return heroes;
    std::vector<HeroCard> some;
    for (const UnitSettingId& unit : rewards.UnitCardPossibleRewards)
        for (const HeroCard& hero : heroes)
            if (hero.Card.GetGuid() == unit.GetGuid())
                some.push_back(hero);
    return some;
}

} // namespace

/// Each question takes one number, whether or not its answer counts: what is behind it stays the same.
InventoryItemCreateData DrawReward(const MiniGameRewards& rewards, int boardSeed, size_t place,
    const std::vector<HeroCard>& heroes, SkippedHeroes skipped)
{
    eng::Generator random = RandomOf(boardSeed, place);
    const bool isHero = random.share() < static_cast<double>(rewards.UnitCardsProbability);
    // These are drawn before any branch, in this order. Changing the order or number of draws
    // would change what lies on boards already saved.
    const double whichHero = random.share(), whichItem = random.share(), whichOfGroup = random.share();
    const auto pick
        = [](double share, size_t count) { return static_cast<size_t>(share * static_cast<double>(count)); };

    if (isHero && !skipped.Has(place)) {
        const std::vector<HeroCard> candidates = Candidates(rewards, heroes);
        // A hero that can't be won isn't swapped for another one: the place falls through to the
        // items below.
        if (!candidates.empty())
            if (const HeroCard& hero = candidates[pick(whichHero, candidates.size())]; hero.CanBeWon)
                return {hero.Card, rewards.UnitCardCount};
        // The parameter is a copy, but it refers to the caller's bits, so the mark outlasts this
        // call.
        skipped.Add(place);
    }
    const size_t single = rewards.ItemRewards.size(), all = single + rewards.ItemGroupRewards.size();
    if (all == 0)
        throw eng::Error(
            eng::ErrorKind::InvalidState, "a minigame has no reward for " + rewards.Rarity.ToString());
    // Single items and groups share one range of indices. With 3 items and 2 groups, a share of
    // 0.7 gives 3, the first group. A group is as likely as one single item, however many it
    // holds.
    const size_t item = pick(whichItem, all);
    if (item < single)
        return rewards.ItemRewards[item];
    const MiniGameGroupRewards& group = rewards.ItemGroupRewards[item - single];
    return {group.ItemRewards.at(pick(whichOfGroup, group.ItemRewards.size())), group.Count};
}

int NewBoardSeed()
{
    return eng::sharedRandom().range(1, std::numeric_limits<int>::max());
}

size_t PickPlace(const std::vector<float>& weights, eng::Generator& random)
{
    double rest = 0;
    for (const float weight : weights)
        rest += static_cast<double>(weight);
    // With weights 1, 0 and 3 and a share of 0.5, rest starts at 2, falls to 1, skips the zero and
    // ends at -2, so place 2 is picked. An empty list gives 0.
    rest *= random.share();
    size_t picked = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] <= 0)
            continue;
        picked = i; // the last one that has a chance stays, should rounding leave a crumb
        if (rest -= static_cast<double>(weights[i]); rest < 0)
            break;
    }
    return picked;
}

} // namespace Corvane
