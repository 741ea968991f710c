#include "engine/tasks/Wait.h"
#include "tutorial/TutorialDataModifier.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

// What tutorials wait for.
namespace Corvane {

/// Until the player is at a scenery, and it can be used.
class WaitForScenery final : public TutorialDataModifier {
    DESCRIBED(WaitForScenery, TutorialDataModifier)
    FIELD(ScenerySettingId, m_WaitForScenery);
    FIELD(bool, m_SkipFrame) = false; // and one frame more

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        constexpr double Patience = 10; // real seconds
        const auto& sceneries = InScene<ISceneryService>(scenes);
        const auto& input = InScene<IInputBlockingService>(scenes);
        double until = eng::sinceStart() + Patience;
        co_await eng::until([&] {
            // A player whose hands are tied can't go there by himself.
            if (!input.IsInputBlocked() || sceneries.IsProcessRunning())
                until = eng::sinceStart() + Patience;
            return sceneries.IsSceneryTopAndReady(m_WaitForScenery) || eng::sinceStart() >= until;
        });
        if (!sceneries.IsSceneryTopAndReady(m_WaitForScenery))
            throw eng::Error(eng::ErrorKind::TimeOut, "nothing leads to " + m_WaitForScenery.ToString());
        if (m_SkipFrame)
            co_await eng::nextFrame();
    }
};

/// Until no screen comes or goes.
class WaitForSceneryProcess final : public TutorialDataModifier {
    DESCRIBED(WaitForSceneryProcess, TutorialDataModifier)

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        const auto& sceneries = InScene<ISceneryService>(scenes);
        co_await eng::until([&] { return !sceneries.IsProcessRunning(); });
    }
};

class WaitForTime final : public TutorialDataModifier {
    DESCRIBED(WaitForTime, TutorialDataModifier)
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(1); // of the game, which may stand

    eng::Task<> Process(const IContextProvider&) const override
    {
        co_await eng::delay(m_Time.totalSeconds());
    }
};

} // namespace Corvane
