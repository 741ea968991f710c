#include "PlayerFixture.h"
#include "Reports.h"

#include "userdata/time/ITimeServer.h"
#include "userdata/time/TimeProviderData.h"
#include "userdata/time/TimeServiceSetting.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

using eng::DateTime;
using eng::TimeSpan;

constexpr int64_t Second = TimeSpan::TicksPerSecond, Hour = TimeSpan::TicksPerHour;

/// One start of the clock at a time of the device, with or without a net.
struct ClockSession final : ITimeServer {
    ClockSession(
        TimeProviderData& data, DateTime device, std::optional<DateTime> server, double startSeconds = 0)
        : Answer(server)
        , engine({.utcTicks = device.ticks()})
    {
        userData.Register(data);
        services.Register(*this);
        services.Register(*crashes);
        context.SetServices(&services);
        context.SetUserData(&userData);
        context.SetSettings(&settings);
        time.Initialize(context);
        engine.advance(startSeconds); // with content that loads
        eng::detach(time.OnBeforeStart(context));
    }
    eng::Task<std::optional<DateTime>> GetServerTime() override { co_return Answer; }
    void Run(int seconds)
    {
        for (; seconds > 0; --seconds) {
            engine.advance(1);
            static_cast<ISlowUpdate&>(time).OnSlowUpdate(1);
        }
    }
    void BeforeSave() { static_cast<IUserSerialization&>(time).OnBeforeSerialize(); }

    std::optional<DateTime> Answer;
    eng::Engine engine;
    std::unique_ptr<Locatable> crashes = AllServiceMakers().at("CrashReports")();
    DependencyLocator services, userData, settings;
    Context context;
    TimeService time;
};

const DateTime Noon(2024, 5, 6, 12);

TEST(TimeService, GoesByTheServerAndNeverBack)
{
    TimeProviderData data;
    const Reports reports;
    ClockSession session(data, Noon, Noon + TimeSpan(2 * Hour));
    EXPECT_EQ(session.time.UtcNow(), Noon + TimeSpan(2 * Hour));
    EXPECT_TRUE(reports.tell("time is wrong")) << "perhaps it's the server's";
    session.engine.advance(5);
    const DateTime now = Noon + TimeSpan(2 * Hour + 5 * Second);
    session.time.SetServerTimeUtc(now - TimeSpan(3 * Second));
    EXPECT_EQ(session.time.UtcNow(), now);
    session.time.SetServerTimeUtc(now + TimeSpan(3 * Second));
    EXPECT_EQ(session.time.UtcNow(), now + TimeSpan(3 * Second));
    EXPECT_EQ(data.GetInGameTime(), TimeSpan(5 * Second)) << "the jump isn't time in the game";
    EXPECT_EQ(session.time.TimeSinceStartUp(), TimeSpan(5 * Second));
}

TEST(TimeService, IsRightAfterALongStart)
{
    TimeProviderData data;
    const ClockSession session(data, Noon, Noon, 3 * 3600);
    EXPECT_EQ(session.time.UtcNow(), Noon + TimeSpan(3 * Hour));
}

TEST(TimeService, WithoutANetTurningTheDevicesClockMovesNothing)
{
    TimeProviderData data;
    {
        ClockSession first(data, Noon, {});
        EXPECT_EQ(first.time.UtcNow(), Noon) << "there is no other clock yet";
        first.engine.advance(60);
        first.BeforeSave();
    }
    ClockSession second(data, Noon + TimeSpan(24 * Hour), {});
    EXPECT_EQ(second.time.UtcNow(), Noon + TimeSpan(60 * Second));
    EXPECT_EQ(second.time.FirstStartTimeUtc(), Noon);
    second.Answer = Noon + TimeSpan(3 * Hour);
    second.Run(50);
    EXPECT_EQ(second.time.UtcNow(), Noon + TimeSpan(110 * Second)) << "servers aren't asked all the time";
    second.Run(20);
    EXPECT_GE(second.time.UtcNow(), Noon + TimeSpan(3 * Hour));
}

TEST(TimeService, AsksAsSoonAsThereIsANet)
{
    TimeProviderData data;
    data.SetLastKnownServerTime(Noon);
    ClockSession session(data, Noon, {});
    session.Answer = Noon + TimeSpan(3 * Hour);
    session.Run(2);
    EXPECT_LT(session.time.UtcNow(), *session.Answer);
    Messages::Publish(ONLINE_STATUS_CHANGED, OnlineStatus::Online);
    session.Run(2);
    EXPECT_GE(session.time.UtcNow(), *session.Answer);
}

TEST(TimeService, AsksAtOnceForWhoPays)
{
    TimeProviderData data;
    data.SetLastKnownServerTime(Noon);
    ClockSession session(data, Noon, {});
    session.Answer = Noon + TimeSpan(3 * Hour);
    eng::detach(session.time.AskUnlessKnown());
    EXPECT_GE(session.time.UtcNow(), *session.Answer);
}

struct Absence {
    void Add(TimeSpan away) { Sum = Sum + away; }
    TimeSpan Sum;
};

TEST(TimeService, TellsHowLongThePlayerWasAwayWhoeverKnowsItFirst)
{
    for (const bool isTimeServer : {true, false}) {
        TimeProviderData data;
        data.SetLastKnownServerTime(Noon);
        ClockSession session(data, Noon, {});
        Absence absence;
        const auto listening = session.time.CaughtUp.subscribe({&absence, &Absence::Add});
        session.Answer = Noon + TimeSpan(3 * Hour);
        if (!isTimeServer)
            session.time.SetServerTimeUtc(*session.Answer); // as the backend does
        session.Run(70);
        EXPECT_NEAR(absence.Sum.totalSeconds(), 3 * 3600, 70) << isTimeServer;
    }
}

TEST(TimeService, BelievesNoClockThatCantBeRight)
{
    struct Case {
        const char* Why;
        std::optional<DateTime> Server;
        DateTime Device, Known, Now;
    };
    const DateTime fiat(1, 1, 1), past(1970, 1, 1), future(9999, 12, 31);
    const Case cases[] = {
        {"a server at the end of time", future, Noon, Noon - TimeSpan(Hour), Noon - TimeSpan(Hour)},
        {"a server without a battery", past, Noon, Noon - TimeSpan(Hour), Noon - TimeSpan(Hour)},
        {"one that was believed", {}, Noon, future, Noon},
        {"one that was believed, long ago", {}, Noon, past, Noon},
        {"a device whose clock was never set", {}, past, fiat, DateTime(2020, 1, 1)},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TimeProviderData data;
        data.SetLastKnownServerTime(c.Known);
        ClockSession session(data, c.Device, c.Server);
        EXPECT_EQ(session.time.UtcNow(), c.Now);
        session.time.SetServerTimeUtc(future);
        EXPECT_EQ(session.time.UtcNow(), c.Now);
    }
}

TEST(TimeService, CountsTheTimeInTheGame)
{
    TimeProviderData data;
    ClockSession session(data, Noon, Noon);
    session.Run(29);
    EXPECT_EQ(data.GetInGameTime(), TimeSpan());
    session.Run(1);
    EXPECT_EQ(data.GetInGameTime(), TimeSpan(30 * Second));
    static_cast<IGameplayState&>(session.time).ChangeGameplayState(true);
    session.Run(100);
    EXPECT_EQ(data.GetInGameTime(), TimeSpan(30 * Second)) << "a battle is counted when it is over";
    static_cast<IGameplayState&>(session.time).ChangeGameplayState(false);
    session.Run(1);
    EXPECT_EQ(data.GetInGameTime(), TimeSpan(131 * Second));
    session.engine.advance(8 * 3600); // the device sleeps
    session.Run(30);
    EXPECT_LT(data.GetInGameTime(), TimeSpan(200 * Second));
}

TEST(TimeProviderData, TakesANewTimeZoneWithItsEleventhStart)
{
    const TimeSpan home(Hour), abroad(-8 * Hour);
    TimeProviderData data;
    const auto start = [&data](TimeSpan zone, int times) {
        for (int i = 0; i < times; ++i)
            data.UpdateTimeZone(zone);
        return data.GetTimeZoneOffset();
    };
    EXPECT_EQ(start(home, 1), home);
    EXPECT_EQ(start(abroad, 10), home);
    EXPECT_EQ(start(home, 1), home); // the count begins anew, but the new zone is noted already
    EXPECT_EQ(start(abroad, 9), home);
    EXPECT_EQ(start(abroad, 1), abroad);
}

TEST(TimeService, TellsDurationsAsShortAsTheyMayBe)
{
    eng::Engine engine({});
    SettingsManager::LoadSetting();
    const auto& texts = *SettingsManager::Get<TimeServiceSetting>();
    struct Case {
        int64_t Seconds;
        bool UseSeconds;
        const char* Text;
    };
    const Case cases[] = {{3 * 86400 + 7200, true, "3d 2h"}, {545, true, "9m 5s"}, {600, true, "10m"},
        {0, true, "0s"}, {-545, true, "9m 5s"}, {545, false, "9m"}, {3 * 3600 + 61, true, "3h 1m"},
        {3600 + 59, true, "1h"}};
    for (const Case& c : cases)
        EXPECT_EQ(texts.Format(TimeSpan(c.Seconds * Second), c.UseSeconds, 600), c.Text);
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
