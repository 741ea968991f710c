#include "designer/EmpireBalance.h"

#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/Traveller.h"
#include "designer/Workers.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "settings/SettingsManager.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

#include <cstdio>

namespace Corvane {

namespace {

/// What one player has done at one place.
struct Expedition {
    Corvane::Hand Hand;
    int StagesBehind; // of the campaign
    int Place;
    int64_t Power;
    int Wins, Battles, FirstWins; // on how many stages the first try was enough
    int Seconds; // of all battles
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
    events.SaveEventAsCompleted(id); // whatever was won there before
    events.StartEvent(id, player.Service<ITimeService>().GetTime(place.TimeType) + eng::TimeSpan::ofDays(1));
    auto& event = *events.GetBehaviour<EmpireEventBehaviour>(id);
    Expedition way{};
    way.StagesBehind = player.StagesBehind();
    way.Power = player.Power();
    for (int tries = 0; tries < TriesAtAStage && way.Wins < place.GetStageCount(); ++tries) {
        const CastleSettingId& location = event.Setting().m_LocationId;
        const Traveller::Battle battle = player.Fight(
            {.Castle = location, .Stage = location->Stages.front(), .Event = id, .Host = &event});
        ++way.Battles;
        way.Seconds += battle.Seconds;
        if (!battle.Win)
            continue;
        way.FirstWins += tries == 0;
        ++way.Wins;
        tries = -1;
    }
    return way;
}

struct Kind {
    Corvane::Hand Hand;
    const char* Name;
};
constexpr Kind Kinds[]
    = {{Hand::Still, "the crew aims"}, {Hand::Clumsy, "aims badly"}, {Hand::Steady, "aims well"}};
constexpr int Grown[] = {18, 30}; // stages behind them

std::vector<Expedition> Travel(int job)
{
    const Hand hand = Kinds[static_cast<size_t>(job) % std::size(Kinds)].Hand;
    Traveller player(hand, static_cast<uint32_t>(job));
    constexpr int All = 1000;
    player.Service<IPurchaseService>().SetProductPriceTier(
        SettingsManager::Get<EmpireEventsCommonSetting>()->m_ReviveShopProduct, All,
        eng::DateTime::max()); // nobody is there to be asked for a second chance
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

std::string Describe(const std::vector<Expedition>& ways, const EmpireEventSetting& place)
{
    char line[200];
    const auto count = static_cast<double>(ways.size());
    double wins = 0, battles = 0, first = 0, seconds = 0, power = 0;
    int done = 0;
    for (const Expedition& way : ways) {
        wins += way.Wins / count;
        battles += way.Battles;
        first += way.FirstWins;
        seconds += way.Seconds;
        power += static_cast<double>(way.Power) / count;
        done += way.Wins == place.GetStageCount();
    }
    std::snprintf(line, sizeof line, "%6.0f %6.1f of %d %6.0f%% %8.0f%% %7.0f s\n", power, wins,
        place.GetStageCount(), 100 * done / count, 100 * first / std::max(count * wins, 1.),
        seconds / battles);
    return line;
}

} // namespace

std::string DescribeEmpire(int players)
{
    const auto ways = RecordsOfAllCores<Expedition>(players * static_cast<int>(std::size(Kinds)), &Travel);
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const auto places = Places();
    std::string text
        = "                                      power   stages won  to the end first try   battle\n";
    for (const int stages : Grown)
        for (size_t i = 0; i < places.size(); ++i)
            for (const Kind& kind : Kinds) {
                std::vector<Expedition> these = ways;
                std::erase_if(these, [&](const Expedition& way) {
                    return way.Place != static_cast<int>(i) || way.StagesBehind != stages
                        || way.Hand != kind.Hand;
                });
                char name[100];
                std::snprintf(name, sizeof name, "%-14s stage %d, %-14s", places[i]->GetName().c_str(),
                    stages, kind.Name);
                text += name + Describe(these, *places[i]);
            }
    SettingsManager::Unload();
    return text;
}

} // namespace Corvane
