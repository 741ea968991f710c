#include "tutorial/TutorialCommand.h"

#include "ads/IAnalyticGameService.h"
#include "core/ICrashService.h"
#include "engine/tasks/Wait.h"
#include "tutorial/TutorialService.h"
#include "tutorial/overlays/TutorialOverlayManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

TutorialCommand::TutorialCommand(
    const TutorialSetting& tutorial, const CommandEventId& sceneryEvent, int firstStep)
    : Command(tutorial.m_StartUpCmdSetup)
    , m_Tutorial(tutorial)
    , m_FirstStep(firstStep)
{
    Repeatable = true; // until it's finished; for ever if its setup says so
    if (sceneryEvent.IsValid())
        Events.push_back(sceneryEvent);
}

bool TutorialCommand::IsNeeded() const
{
    return (!Service<TutorialService>().IsTutorialFinished(m_Tutorial)
               || m_Tutorial.m_StartUpCmdSetup.Repeatable)
        && (m_Tutorial.m_Scenery.IsEmpty()
            || InScene<ISceneryService>(Service<IContextProvider>())
                .IsSceneryTopAndReady(m_Tutorial.m_Scenery));
}

eng::Task<> TutorialCommand::OnExecuteAsync()
{
    eng::Subscription input = Service<IInputBlockingService>().Block();
    try {
        co_await ProcessMods(m_Tutorial.InitMods, Service<IContextProvider>());
        co_await GiveWay();
        co_await RunSteps(input);
    } catch (...) {
        input.end();
        Report(std::current_exception());
    }
    Service<TutorialService>().Pause.end();
    try {
        if (auto* overlays
            = Service<IContextProvider>().GetCurrentSceneContext()->Services().Get<TutorialOverlayManager>())
            overlays->Hide(); // one that waited for nobody
        co_await ProcessMods(m_Tutorial.EndMods, Service<IContextProvider>());
    } catch (...) {
        Report(std::current_exception());
    }
}

/// To a screen that has covered the tutorial's own meanwhile: it comes again when that one is closed.
eng::Task<> TutorialCommand::GiveWay() const
{
    const auto& sceneries = InScene<ISceneryService>(Service<IContextProvider>());
    co_await eng::until([&] { return !sceneries.IsProcessRunning(); });
    if (!IsNeeded())
        eng::throwCancelled();
}

eng::Task<> TutorialCommand::RunSteps(eng::Subscription& input)
{
    using Blocks = IInputBlockingService::Blocks;
    const size_t count = m_Tutorial.GetChildCount();
    const bool isLesson = !Service<TutorialService>().IsTutorialFinished(m_Tutorial); // or it comes again
    eng::Asset<BaseTutorialOverlay> overlay, next; // held, so that each step finds its own loaded
    for (size_t i = 0; i < count; ++i) {
        const TutorialStepSetting& step = *(m_Step = &m_Tutorial[i]);
        co_await ProcessMods(step.InitMods, Service<IContextProvider>());
        input = Service<IInputBlockingService>().Block(
            step.BlockInputToScenery ? Blocks::Input : Blocks::BackOnly);
        const StepIs state = StateOf(step);
        const eng::Task<> running = step.Process(Service<IContextProvider>(), state);
        if (i + 1 < count && StateOf(m_Tutorial[i + 1]) == StepIs::New)
            next = m_Tutorial[i + 1].LoadOverlay();
        co_await running;
        input = Service<IInputBlockingService>().Block();
        overlay = std::exchange(next, {});
        if (state == StepIs::New && isLesson)
            Service<IAnalyticGameService>().TutorialStep(
                m_FirstStep + static_cast<int>(i), m_Tutorial.GetName() + "/" + step.GetName());
        Service<TutorialService>().SetStepFinished(m_Tutorial, step);
        if (IsFinishedBefore(i + 1))
            Service<TutorialService>().SetTutorialFinished(m_Tutorial);
    }
    Service<TutorialService>().SetTutorialFinished(m_Tutorial);
}

StepIs TutorialCommand::StateOf(const TutorialStepSetting& step) const
{
    return m_Tutorial.m_SaveStepByStep && Service<TutorialService>().IsStepFinished(m_Tutorial, step)
        ? StepIs::Known
        : StepIs::New;
}

/// Whether nothing important comes any more.
bool TutorialCommand::IsFinishedBefore(size_t nextStep) const
{
    if (!m_Tutorial.m_SaveStepByStep && !m_Tutorial.m_IgnoreUnimportant)
        return false;
    for (size_t i = nextStep; i < m_Tutorial.GetChildCount(); ++i)
        if (m_Tutorial[i].ImportantStep && StateOf(m_Tutorial[i]) == StepIs::New)
            return false;
    return true;
}

void TutorialCommand::Report(const std::exception_ptr& failure) const
{
    if (!eng::isCancelled(failure))
        Service<ICrashService>().LogException(
            failure, "Tutorial " + m_Tutorial.GetName() + ", step " + (m_Step ? m_Step->GetName() : "none"));
}

} // namespace Corvane
