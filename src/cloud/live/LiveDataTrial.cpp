#include "cloud/live/LiveDataTrial.h"

#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Time.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<LiveDataTrial> Registered;

constexpr double LongestStart = 10; // seconds awake, from the services' start to the hub
constexpr int MostFailedStarts = 2;
constexpr std::string_view StartsKey = "VersionedData.Starts", // begun with live data, and not finished
    TriedKey = "VersionedData.Tried", // with these layers
    BadKey = "VersionedData.Bad"; // layers with which the game doesn't start

/// At once: the game may be killed any time.
void KeepFailedStarts(int64_t count)
{
    eng::Preferences::current().set(StartsKey, count);
    eng::Preferences::current().save();
    eng::dataFiles().exists("preferences.json"); // answers once it is written
}

} // namespace

bool LiveDataTrial::Begin(const std::string& layers)
{
    eng::Preferences& preferences = eng::Preferences::current();
    const int64_t failedStarts = preferences.text(TriedKey) == layers ? preferences.integer(StartsKey) : 0;
    if (failedStarts >= MostFailedStarts)
        preferences.set(BadKey, layers);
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
