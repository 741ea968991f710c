#include "events/IEventeryService.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Reads in the calendar of a game that comes in two days.
struct CalendarReader : Player {
    ScheduledEvent Game;

    CalendarReader()
    {
        HasWon(12);
        GoTo({2027, 1, 7, 15});
        Game = Service<IEventeryService>().GetClosestStartTime(
            Named<EventeryEventSettingId>("Eventery/Events/Harvest Wheel"));
        Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Calendar"));
        ComeTo("Calendar");
        Tap("Harvest Wheel");
        ComeTo("EventDetail");
    }
    void GoTo(eng::DateTime utc)
    {
        Service<ITimeService>().SetServerTimeUtc(utc);
        Wait(3);
    }
    void GoToLocal(eng::DateTime time) { GoTo(time - Service<ITimeService>().TimeZoneOffset()); }
};

TEST(PlayCalendar, LeadsToAnEventThatBeginsBeforeThePlayersEyes)
{
    CalendarReader reader;
    EXPECT_FALSE(reader.Sees("Go there"));
    reader.GoToLocal(reader.Game.StartTime);
    reader.Tap("Go there");
    reader.ComeTo("WheelGame");
    EXPECT_EQ(reader.Errors, "");
}

TEST(PlayCalendar, TellsThatAnEventHasJustEnded)
{
    CalendarReader reader;
    reader.GoToLocal(reader.Game.StartTime);
    EXPECT_FALSE(reader.Sees("Over"));
    reader.GoToLocal(reader.Game.EndTime);
    EXPECT_TRUE(reader.Sees("Over"));
    EXPECT_FALSE(reader.Sees("Go there"));
}

} // namespace
} // namespace Corvane
