#include "designer/DungeonBalance.h"

#include "battle/run/MatchMakingService.h"
#include "designer/Traveller.h"
#include "designer/Workers.h"
#include "engine/data/Format.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "settings/SettingsManager.h"

#include <cstdio>

namespace Corvane {

namespace {

constexpr int Days = 6; // that a dungeon is open

/// One run.
struct PlayedDungeon {
    Hand Skill;
    int Day; // from 1
    int64_t Power; // the player's
    int Floors; // that were won
    bool IsWhole; // all of them
    int Best; // floor ever, after it
    int Seconds;
};

std::vector<EventeryEventSettingId> Dungeons()
{
    std::vector<EventeryEventSettingId> dungeons
        = SettingsManager::Get<EventeryEventSettingCollection>()->GetAllSettingIds();
    std::erase_if(dungeons, [](const EventeryEventSettingId& event) {
        return !dynamic_cast<const DungeonEventSetting*>(event.GetSettings());
    });
    return dungeons;
}

void PlayWeek(
    Traveller& player, const EventeryEventSettingId& event, Hand skill, std::vector<PlayedDungeon>& runs)
{
    auto& events = player.Service<EventeryService>();
    events.StartEvent(event, eng::DateTime::max());
    auto& dungeon = *events.GetBehaviour<DungeonEventBehaviour>(event);
    for (int day = 1; day <= Days; ++day)
        for (int ticket = dungeon.GetTicketsADay(); ticket > 0; --ticket) {
            const int before = dungeon.GetFloorNumber();
            const int64_t power = player.Power();
            const Traveller::Battle battle = player.Fight(dungeon.GetRequest());
            const int lost = battle.Win ? 0 : 1; // costs a floor
            runs.push_back({skill, day, power, std::max(dungeon.GetFloorNumber() + lost - before, 0),
                battle.Win, dungeon.GetBestFloorNumber(), battle.Seconds});
            player.UseRewards();
        }
}

std::string Describe(const std::string& name, const std::vector<const PlayedDungeon*>& runs)
{
    double power = 0, floors = 0, whole = 0, seconds = 0, first = 0, last = 0;
    double players = 0;
    for (size_t i = 0; i < runs.size(); ++i) {
        const PlayedDungeon& run = *runs[i];
        power += static_cast<double>(run.Power);
        floors += run.Floors;
        whole += run.IsWhole;
        seconds += run.Seconds;
        const int nextDay = i + 1 < runs.size() ? runs[i + 1]->Day : 0;
        first += run.Day == 1 && nextDay != 1 ? run.Best : 0;
        last += run.Day == Days && nextDay != Days ? run.Best : 0;
        players += run.Day == Days && nextDay != Days;
    }
    const auto count = static_cast<double>(runs.size());
    const int mean = static_cast<int>(seconds / count);
    char line[200];
    std::snprintf(line, sizeof line, "  %-18s %8.0f %8.1f %8.1f %8.1f %6.0f%% %5d:%02d\n", name.c_str(),
        power / count, first / players, last / players, floors / count, 100 * whole / count, mean / 60,
        mean % 60);
    return line;
}

} // namespace

std::string DescribeDungeons(int stagesBefore, int players)
{
    const auto runs
        = RecordsOfAllCores<PlayedDungeon>(players * static_cast<int>(std::size(Skills)), [&](int job) {
              const Hand skill = HandOf(job);
              Traveller player(skill, static_cast<uint32_t>(job));
              player.Grow(stagesBefore);
              std::vector<PlayedDungeon> week;
              for (const EventeryEventSettingId& dungeon : Dungeons())
                  PlayWeek(player, dungeon, skill, week);
              return week;
          });
    std::string text
        = eng::format("Players who have won {0} stages, and a week's tickets\n"
                      "                        power    best floor after   floors     all   length\n"
                      "                                a day   the week    a run   of them\n",
            stagesBefore);
    for (const auto& [skill, name] : Skills) {
        std::vector<const PlayedDungeon*> of;
        for (const PlayedDungeon& run : runs)
            if (run.Skill == skill)
                of.push_back(&run);
        text += Describe(name, of);
    }
    return text;
}

} // namespace Corvane
