#include "events/leagues/LeagueSetting.h"

#include "core/RomanString.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const OwnMembers<LeagueSetting> Own{"m_InventorySource"};
const CheckedClass<LeagueSetting> Checked([](const LeagueSetting& ladder) {
    Mistakes mistakes;
    if (ladder.GetTierCount() == 0)
        mistakes.emplace_back("has no m_Leagues with Tiers");
    return mistakes;
});

/// The last tier, in the order of the ladder, for which that holds; none before the first.
template <class Holds> LeagueSetting::Place FindLast(const LeagueSetting& ladder, const Holds& holds)
{
    LeagueSetting::Place found;
    int rank = 0;
    for (const LeaderboardLeague& league : ladder.m_Leagues)
        for (size_t i = 0; i < league.Tiers.size(); ++i, ++rank)
            if (holds(league.Tiers[i], rank))
                found = {&league, &league.Tiers[i], static_cast<int>(i), rank};
    return found;
}

} // namespace

std::string LeagueSetting::Place::GetName() const
{
    if (!League)
        return "";
    const int number = static_cast<int>(League->Tiers.size()) - TierIndex;
    return League->LeagueName.GetTranslation() + "\u00A0" + ToRomanString(number);
}

LeagueSetting::Place LeagueSetting::GetPlace(int score) const
{
    return FindLast(
        *this, [score](const LeagueTier& tier, int rank) { return rank == 0 || tier.MinScore <= score; });
}

LeagueSetting::Place LeagueSetting::GetPlaceOfRank(int rank) const
{
    return FindLast(*this, [rank](const LeagueTier&, int each) { return each <= rank; });
}

LeagueSetting::Place LeagueSetting::GetNextPlace(int score) const
{
    const Place place = GetPlace(score);
    const int next = place.Tier && score >= place.Tier->MinScore ? place.Rank + 1 : place.Rank;
    return next < GetTierCount() ? GetPlaceOfRank(next) : Place();
}

int LeagueSetting::GetTierCount() const
{
    size_t count = 0;
    for (const LeaderboardLeague& league : m_Leagues)
        count += league.Tiers.size();
    return static_cast<int>(count);
}

} // namespace Corvane
