/*
 * Sends simulated players through the places of the empire and writes a table of how far they
 * came. Travel is the work of one job: one player grows to the stages in Grown and visits the
 * places at each, and Visit fights there and returns an Expedition. DescribeEmpire collects these
 * records, loads the settings for itself and sorts the records into rows by place, stages and
 * skill. A record names its place by its index in Places, so that order must be the same for the
 * jobs and for the report.
 */
#include "designer/EmpireBalance.h"

#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/Traveller.h"
#include "designer/Workers.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "settings/SettingsManager.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

#include <array>
#include <cstdio>

namespace Corvane {

namespace {

/// What one player has done at one place.
struct Expedition {
    Corvane::Hand Hand;
    int StagesBehind; // of the campaign
    int Place;
    int64_t Power;
    int Wins, Seconds; // of all battles
    // Room for places of up to 16 stages: Describe reads one entry for each stage of a place, so a
    // longer place needs a larger array.
    std::array<int, 16> Battles, Victories; // at each stage
};

constexpr int TriesAtAStage = 3; // then the player leaves it

std::vector<const EmpireEventSetting*> Places()
{
    std::vector<const EmpireEventSetting*> places;
    const auto& events = *SettingsManager::Get<EventeryEventSettingCollection>();
    for (size_t i = 0; i < events.GetChildCount(); ++i)
        if (const auto* place = dynamic_cast<const EmpireEventSetting*>(&events[i]))
            places.push_back(place);
    return places;
}

Expedition Visit(Traveller& player, const EmpireEventSetting& place)
{
    const EventeryEventSettingId id(place);
    auto& events = player.Service<EventeryService>();
    auto& runs = *player.Service<IUser>().GetDataLocator().Require<EventeryUserData>();
    if (events.IsRunning(id)) { // whatever was won there before
        // An end in the distant past closes the old run, so that StartEvent below can begin a new
        // one.
        runs.Find(id)->SetEndTime(eng::DateTime::min());
        player.Rest();
    }
    const eng::DateTime end
        = player.Service<ITimeService>().GetTime(place.TimeType) + eng::TimeSpan::ofDays(1);
    events.StartEvent(id, end); // unless its schedule has begun it anew
    // Set here as well, because a run that the schedule began may have an end of its own.
    runs.Find(id)->SetEndTime(end);
    auto& event = *events.GetBehaviour<EmpireEventBehaviour>(id);
    Expedition way{};
    way.StagesBehind = player.StagesBehind();
    way.Power = player.Power();
    for (int tries = 0; tries < TriesAtAStage && way.Wins < place.GetStageCount(); ++tries) {
        const auto stage = static_cast<size_t>(way.Wins);
        const Traveller::Battle battle = player.Fight(event.GetRequest());
        ++way.Battles.at(stage);
        way.Seconds += battle.Seconds;
        if (!battle.Win)
            continue;
        ++way.Victories.at(stage);
        ++way.Wins;
        // The loop's ++ makes this 0, so the next stage gets its full three tries. Without a win
        // the tries add up, and three defeats in a row end the visit.
        tries = -1;
    }
    return way;
}

// The same player grows from one to the next, so keep them ascending. DescribeEmpire compares them
// with StagesBehind for equality.
constexpr int Grown[] = {18, 30}; // stages behind them

std::vector<Expedition> Travel(int job)
{
    const Hand hand = HandOf(job);
    Traveller player(hand, static_cast<uint32_t>(job));
    std::vector<Expedition> ways;
    for (const int stages : Grown) {
        player.Grow(stages);
        const auto places = Places();
        for (size_t i = 0; i < places.size(); ++i) {
            ways.push_back(Visit(player, *places[i]));
            ways.back().Hand = hand;
            ways.back().Place = static_cast<int>(i);
        }
    }
    return ways;
}

// Cuts the text after 199 characters. The values go to snprintf as they are, so they must fit the
// layout: c_str() for %s, long long for %lld.
template <class... Values> std::string Columns(const char* layout, Values... values)
{
    char text[200];
    std::snprintf(text, sizeof text, layout, values...);
    return text;
}

// Divides by the number of ways and of battles, so neither may be 0.
std::string Describe(const std::vector<Expedition>& ways, const EmpireEventSetting& place)
{
    const auto count = static_cast<int>(ways.size());
    int toTheEnd = 0, wins = 0, seconds = 0, battles = 0;
    int64_t power = 0;
    for (const Expedition& way : ways) {
        power += way.Power;
        wins += way.Wins;
        seconds += way.Seconds;
        toTheEnd += way.Wins == place.GetStageCount();
    }
    std::string stages;
    for (size_t stage = 0; stage < static_cast<size_t>(place.GetStageCount()); ++stage) {
        int fought = 0, won = 0;
        for (const Expedition& way : ways) {
            fought += way.Battles[stage];
            won += way.Victories[stage];
        }
        battles += fought;
        // Whole percent, rounded down: 2 wins in 3 battles show as 66. A dash marks a stage that
        // none of these players reached.
        stages += fought == 0 ? "    -" : Columns("%5d", 100 * won / fought);
    }
    return Columns("%6lld %6.1f of %d %6d%% %5d s ", static_cast<long long>(power / count),
               static_cast<double>(wins) / count, place.GetStageCount(), 100 * toTheEnd / count,
               seconds / battles)
        + stages + "\n";
}

/// What the place asks for rises by its settings, what its enemies can do by those of its location.
std::string DescribeGrowth(const EmpireEventSetting& place)
{
    const CalculatedAttributeProviderSetting& enemies = place.m_LocationId->CommonGlobalAttributes;
    // The enemies' stages count from 0, so the last one is the stage count less one.
    return Columns("%-14s asks for a power of %d to %d; its enemies rise from %.1f to %.1f\n",
        place.GetName().c_str(), place.m_StartingPowerLevel, place.m_EndingPowerLevel,
        enemies.GetPowerForEmpireEvent(0), enemies.GetPowerForEmpireEvent(place.GetStageCount() - 1));
}

} // namespace

std::string DescribeEmpire(int players)
{
    // The players count for each skill: 10 players and 3 skills would make 30 jobs.
    const auto ways = RecordsOfAllCores<Expedition>(players * static_cast<int>(std::size(Skills)), &Travel);
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const auto places = Places();
    std::string text;
    for (const EmpireEventSetting* place : places)
        text += DescribeGrowth(*place);
    text += "                                        power  stages won to end  battle "
            "percent won at stage 1, 2, ...\n";
    for (const int stages : Grown)
        for (size_t i = 0; i < places.size(); ++i)
            for (const auto& [hand, doing] : Skills) {
                std::vector<Expedition> these = ways;
                std::erase_if(these, [&](const Expedition& way) {
                    return way.Place != static_cast<int>(i) || way.StagesBehind != stages || way.Hand != hand;
                });
                text += Columns("%-14s stage %d, %-16s", places[i]->GetName().c_str(), stages, doing)
                    + Describe(these, *places[i]);
            }
    // The pointers in places lead into the settings, so these go only after the last row is
    // written.
    SettingsManager::Unload();
    return text;
}

} // namespace Corvane
