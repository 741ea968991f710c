/*
 * Checks which events the calendar service lists as active when several are on offer. Each test
 * registers a stub source that hands over prepared events, asks the service for its challenges and
 * takes the source out again before it asserts. Start and end times are set from the clock of the
 * test game, so they hold whatever the real date is.
 */
#include "events/calendar/EventCalendarService.h"

#include "TestGame.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct Announcer final : ICalendarSource {
    std::vector<EventCalendarInfo> Events;
    void AddCalendarEvents(
        eng::DateTime, eng::DateTime, std::vector<EventCalendarInfo>& events) const override
    {
        events.insert(events.end(), Events.begin(), Events.end());
    }
};

TEST(EventCalendar, ShowsOfAllEventsAtAPlaceTheOneThatThePlayerCanUse)
{
    struct Event {
        int Starts; // days from now
        bool IsUnlocked, IsNew;
    };
    struct Case {
        const char* Why;
        Event First, Second;
        int Shown; // 1 or 2
    };
    // Both events share a place, so one entry comes out. In the second row the open event, number
    // 2, beats the locked one that began earlier. In the last row number 2 is open and new but
    // starts in two days, so the locked one stays.
    const Case cases[] = {
        {"the first one", {-3, true, false}, {-1, true, false}, 1},
        {"an open one goes before a locked one", {-3, false, false}, {-1, true, false}, 2},
        {"even before a locked one that is new", {-3, true, false}, {-1, false, true}, 1},
        {"of two open ones the new one", {-3, true, false}, {-1, true, true}, 2},
        {"what comes later is no help now", {-3, false, false}, {2, true, true}, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TestGame game;
        const auto& service = game.Service<EventCalendarService>();
        const eng::DateTime now = game.Service<ITimeService>().Now();
        Announcer announcer;
        for (const Event& event : {c.First, c.Second}) {
            EventCalendarInfo& info = announcer.Events.emplace_back();
            info.Place = "the empire";
            info.Name = std::to_string(announcer.Events.size());
            info.Start = now + eng::TimeSpan::ofDays(event.Starts);
            info.End = now + eng::TimeSpan::ofDays(5);
            info.IsUnlocked = event.IsUnlocked;
            info.IsNew = event.IsNew;
        }
        game.Context.Services().Register(announcer);
        const EventCalendarService::Challenges shown = service.GetChallenges();
        // The source dies before the game does, so it is taken out first, and ahead of ASSERT_EQ,
        // which can leave the function.
        game.Context.Services().Unregister(announcer);
        ASSERT_EQ(shown.Active.size(), 1u);
        EXPECT_EQ(shown.Active[0].Name, std::to_string(c.Shown)) << "its page has its own name";
    }
}

TEST(EventCalendar, BeginsWithWhatThePlayerCanUse)
{
    TestGame game;
    const eng::DateTime now = game.Service<ITimeService>().Now();
    Announcer announcer;
    for (const bool isOpen : {false, true}) {
        EventCalendarInfo& info = announcer.Events.emplace_back();
        info.Name = isOpen ? "open" : "locked";
        info.IsUnlocked = isOpen;
        // The locked event is added first and also began earlier, so neither the order of adding
        // nor the start time would put the open one in front.
        info.Start = now - eng::TimeSpan::ofDays(isOpen ? 1 : 2);
        info.End = now + eng::TimeSpan::ofDays(1);
    }
    game.Context.Services().Register(announcer);
    const auto shown = game.Service<EventCalendarService>().GetChallenges().Active;
    game.Context.Services().Unregister(announcer);
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown.front().Name, "open");
}

} // namespace
} // namespace Corvane
