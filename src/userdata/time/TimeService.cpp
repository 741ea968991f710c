/*
 * Keeps the game's time as one fixed moment, when the program started, to which the real seconds
 * since then are added. Initialize sends the question to the servers, and OnBeforeStart takes the
 * answer or falls back on the saved time or the device's clock. What comes later, from a repeated
 * question or through SetServerTimeUtc, goes through CatchUp to Synchronise, which alone sets the
 * start. Beside that, seconds of play are added up and handed to the saved game in portions.
 */
#include "userdata/time/TimeService.h"

#include "core/Clockwork.h"
#include "core/ICrashService.h"
#include "core/TimeExtension.h"
#include "engine/app/App.h"
#include "engine/data/Clock.h"
#include "engine/data/Format.h"
#include "engine/tasks/Join.h"
#include "framework/RegisterService.h"
#include "userdata/time/ITimeServer.h"
#include "userdata/time/TimeProviderData.h"
#include "userdata/time/TimeServers.h"
#include "userdata/time/TimeServiceSetting.h"

namespace Corvane {

namespace {

const RegisterService<TimeService> Registered;

constexpr double CountEvery = 30; // seconds of play between two counts
constexpr double LongestTick = 5; // seconds between two ticks of a game that is awake
constexpr double ServerPatience = 5; // seconds for each time server
constexpr int FirstPause = 60'000, LongestPause = 600'000; // milliseconds, while none has answered
constexpr double Patience = 2; // seconds for all of them; a later answer counts when it comes

eng::TimeSpan SinceStart()
{
    return eng::TimeSpan::ofSeconds(eng::sinceStart());
}

} // namespace

TimeService::TimeService()
    : m_AskPause(RetryStrategy::Exponential(RetryStrategy::Unlimited, FirstPause, LongestPause))
{
}

void TimeService::Initialize(IContext& context)
{
    m_CrashService = context.Services().Require<ICrashService>();
    m_Servers = context.Services().GetAll<ITimeServer>();
    m_GetTimeTask = AskForStart(); // answers while the other services initialise
    Messages::Subscribe(ONLINE_STATUS_CHANGED, {this, &TimeService::OnConnection});
}

/// The rests are meant for servers that don't answer, not for a net that was missing.
void TimeService::OnConnection(OnlineStatus status)
{
    if (status == OnlineStatus::Online)
        m_AskPause.Worked();
}

/// Whoever takes the answer may come hours later: content waits for the player's Wi-Fi.
eng::Task<TimeService::ServerTime> TimeService::AskForStart()
{
    const ServerTime now = co_await AskServers();
    // An answer of 12:00:40 that comes 40 seconds after the start gives 12:00:00, and that stays
    // right however late it is read.
    co_return now ? ServerTime(*now - SinceStart()) : std::nullopt;
}

eng::Task<TimeService::ServerTime> TimeService::AskServers()
{
    m_AskedAt = eng::sinceStart();
    m_AskPause.Failed(); // until one answers
    for (ITimeServer* server : m_Servers) {
        // Caught inside the loop, so that an error leads on to the next server, as a missing or
        // incredible time does.
        try {
            const ServerTime time = co_await eng::within(ServerPatience, server->GetServerTime());
            if (time && IsCredible(*time)) {
                ReportIfAhead(*m_CrashService, eng::className(*server), *time);
                co_return time;
            }
            if (time)
                eng::logWarning(eng::format("{0} can't know the time: {1}", eng::className(*server), *time));
        } catch (const eng::Error& error) {
            eng::logWarning(eng::className(*server) + ": " + error.what());
        }
    }
    co_return co_await AskPublicTimeServers(*m_CrashService);
}

eng::Task<> TimeService::OnBeforeStart(IContext& context)
{
    m_TimeUserData = context.UserData().Require<TimeProviderData>();
    m_TimeServiceSetting = context.Settings().Get<TimeServiceSetting>();
    // Patience counts from the question, not from here: if the other services took 1.5 of the 2
    // seconds to initialise, only 0.5 are left to wait.
    co_await eng::until(
        [&] { return !m_GetTimeTask.pending() || eng::sinceStart() >= m_AskedAt + Patience; });
    // Only a finished task is awaited below, so a silent server doesn't hold up the start; a
    // pending one is left to TakeLateAnswer.
    const bool isLate = m_GetTimeTask.pending();
    Synchronise(isLate ? std::nullopt : co_await m_GetTimeTask);
    if (isLate)
        eng::detach(TakeLateAnswer());
    m_TimeUserData->UpdateTimeZone(eng::zoneOffset(eng::now()));
    m_Initialized = true;
    m_TimeUserData->Login(UtcNow());
    m_PlayedUntil = eng::sinceStart();
}

// With an answer, that is the start. Without one the saved time becomes the start: saved at 10:00,
// the clock shows 10:05 five minutes after the launch. Only if there is no credible saved time
// does the device's clock serve, held within the credible range, and then it is saved as the last
// known time, too.
void TimeService::Synchronise(const ServerTime& start)
{
    m_HasServerTime = start.has_value();
    const ServerTime lastKnown = m_TimeUserData->LastKnownServerTime();
    if (!start && lastKnown && IsCredible(*lastKnown)) {
        m_AppStartServerTime = *lastKnown; // as if no time had passed while the game was closed
        return;
    }
    m_AppStartServerTime = start.value_or(std::clamp(eng::now(), EarliestTime, LatestTime) - SinceStart());
    m_TimeUserData->SetLastKnownServerTime(m_AppStartServerTime + SinceStart());
}

void TimeService::ReportIfTooEarly() const
{
    if (!m_Initialized)
        m_CrashService->LogException(FailureOf("TimeService is not initialized!!!"));
}

eng::DateTime TimeService::UtcNow() const
{
    ReportIfTooEarly();
    return m_AppStartServerTime + SinceStart();
}

eng::TimeSpan TimeService::TimeZoneOffset() const
{
    ReportIfTooEarly();
    return m_TimeUserData ? m_TimeUserData->GetTimeZoneOffset() : eng::TimeSpan();
}

eng::TimeSpan TimeService::TimeSinceStartUp() const
{
    ReportIfTooEarly();
    return SinceStart();
}

eng::DateTime TimeService::FirstStartTimeUtc() const
{
    ReportIfTooEarly();
    return m_TimeUserData ? m_TimeUserData->GetFirstStartTime() : eng::DateTime();
}

void TimeService::SetServerTimeUtc(eng::DateTime serverTimeUtc)
{
    ReportIfTooEarly();
    if (!m_Initialized)
        return;
    const double drift = (serverTimeUtc - UtcNow()).totalSeconds();
    // The clock is only set forward here: at 12:00:00 a server's 12:00:03 is taken, while 11:59:58
    // is ignored.
    if (drift <= 0 || !IsCredible(serverTimeUtc)) {
        eng::logInfo(
            eng::format("TimeService: server time {0} ignored. Drift: {1:0.00}s", serverTimeUtc, drift));
        return;
    }
    CountInGameTime();
    CatchUp(serverTimeUtc - SinceStart());
    eng::logInfo(
        eng::format("TimeService: server time synced to {0}. Drift: +{1:0.00}s", serverTimeUtc, drift));
}

std::string TimeService::GetLocalizedTime(eng::TimeSpan timeSpan, bool useSeconds, int addSecondsUnder) const
{
    return m_TimeServiceSetting ? m_TimeServiceSetting->Format(timeSpan, useSeconds, addSecondsUnder)
                                : TimeExtension::ToReadableStringShort(timeSpan, useSeconds, addSecondsUnder);
}

/// The clock runs on while the device sleeps or the game is minimised, and that isn't play.
void TimeService::Play()
{
    const double now = eng::sinceStart();
    // A gap of an hour adds 5 seconds at most. m_PlayedUntil moves on even while the game is
    // paused, so that the pause isn't counted afterwards.
    if (!eng::App::current().isPaused())
        m_Played += std::min(now - m_PlayedUntil, LongestTick);
    m_PlayedUntil = now;
}

void TimeService::CountInGameTime()
{
    const Clockwork change;
    Play();
    m_TimeUserData->AddInGameTime(eng::TimeSpan::ofSeconds(std::exchange(m_Played, 0)));
    m_TimeUserData->Save();
}

void TimeService::SceneActivated(IScene&, const DependencyLocator&)
{
    CountInGameTime();
}

void TimeService::OnSlowUpdate(float)
{
    Play();
    // While gameplay runs, the seconds go on gathering in m_Played, but nothing is saved or asked
    // from here.
    if (m_GameplayRunning || !m_Initialized)
        return;
    if (m_Played >= CountEvery)
        CountInGameTime();
    if (!m_HasServerTime && !m_GetTimeTask.pending() && m_AskPause.IsOver())
        AskAgain();
}

// Doesn't heed the pause between questions, and joins one that is under way rather than sending a
// second. Callers have to look at HasServerTime afterwards, since the two seconds may pass without
// an answer.
eng::Task<> TimeService::AskUnlessKnown()
{
    if (m_HasServerTime)
        co_return;
    if (!m_GetTimeTask.pending())
        AskAgain();
    const double end = eng::sinceStart() + Patience;
    co_await eng::until(
        [this, end] { return !m_GetTimeTask.pending() || eng::sinceStart() >= end; }, eng::life(lifeMark()));
}

void TimeService::AskAgain()
{
    m_GetTimeTask = AskForStart();
    eng::detach(TakeLateAnswer());
}

eng::Task<> TimeService::TakeLateAnswer()
{
    const ServerTime start = co_await m_GetTimeTask;
    // Looked at after the wait, as SetServerTimeUtc may have set the time meanwhile.
    if (start && !m_HasServerTime)
        CatchUp(*start);
}

void TimeService::CatchUp(eng::DateTime start)
{
    const Clockwork change;
    // Both are read before Synchronise overwrites them. If the first server time moves the start
    // from 10:00 to 14:00, listeners hear of four hours; later corrections and steps back are
    // silent.
    const bool isFirst = !m_HasServerTime;
    const eng::DateTime before = m_AppStartServerTime;
    Synchronise(start);
    if (isFirst && start > before)
        CaughtUp.tell(start - before);
}

void TimeService::OnBeforeSerialize()
{
    // Before OnBeforeStart there is neither a time nor m_TimeUserData to write it to.
    if (m_Initialized)
        m_TimeUserData->SetLastKnownServerTime(UtcNow());
}

} // namespace Corvane
