#include "cloud/live/LiveDataTrial.h"

#include "engine/data/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Time.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<LiveDataTrial> Registered;

constexpr double LongestStart = 10; // seconds awake, from the services' start to the hub
constexpr int MostFailedStarts = 2;
const eng::TimeSpan Rest = eng::TimeSpan::ofDays(1); // the reason may have been another one
constexpr std::string_view StartsKey = "VersionedData.Starts", // begun with live data, and not finished
    TriedKey = "VersionedData.Tried", // with these layers
    BadKey = "VersionedData.Bad", // layers with which the game doesn't start
    BadSinceKey = "VersionedData.BadSince"; // in ticks, by the device's clock

/// At once: the game may be killed any time.
void KeepFailedStarts(int64_t count)
{
    eng::Preferences::current().set(StartsKey, count);
    eng::Preferences::current().save();
    eng::dataFiles().exists("preferences.json"); // answers once it is written
}

bool IsResting()
{
    const eng::DateTime since(eng::Preferences::current().integer(BadSinceKey));
    return eng::now() >= since && eng::now() < since + Rest;
}

} // namespace

bool LiveDataTrial::Begin(const std::string& layers)
{
    eng::Preferences& preferences = eng::Preferences::current();
    if (preferences.has(BadKey) && !IsResting()) {
        preferences.remove(BadKey);
        preferences.remove(StartsKey);
    }
    const int64_t failedStarts = preferences.text(TriedKey) == layers ? preferences.integer(StartsKey) : 0;
    if (failedStarts >= MostFailedStarts && preferences.text(BadKey) != layers) {
        preferences.set(BadKey, layers);
        preferences.set(BadSinceKey, eng::now().ticks());
    }
    if (preferences.text(BadKey) == layers)
        return false;
    preferences.set(TriedKey, layers);
    m_FailedBefore = failedStarts;
    KeepFailedStarts(failedStarts + 1);
    return true;
}

void LiveDataTrial::OnStart(IContext&)
{
    m_ServicesStarted = eng::gameTime(); // it stands while phones sleep
}

bool LiveDataTrial::IsGettingOn() const
{
    const bool hangs = m_ServicesStarted && eng::gameTime() - *m_ServicesStarted > LongestStart;
    return !m_HasFailed && !hangs;
}

/// Phones end games that sleep, and never tell them.
void LiveDataTrial::OnAppGamePause(bool isPaused)
{
    if (m_FailedBefore)
        KeepFailedStarts(*m_FailedBefore + (isPaused && IsGettingOn() ? 0 : 1));
}

void LiveDataTrial::GameStarted()
{
    m_FailedBefore.reset();
    KeepFailedStarts(0);
}

void LiveDataTrial::DeInitialize()
{
    if (m_FailedBefore && IsGettingOn())
        KeepFailedStarts(*m_FailedBefore); // the player has closed a game that was about to start
}

} // namespace Corvane
