/*
 * Decides at start which tutorials still get a command to launch them, then answers and records
 * what the player has finished. Setup registers the commands first, since that finds out whether
 * there are tutorials and collects the overlays it then awaits. The overlay manager loaded there
 * is the template that CreateServices() copies into a scene. Progress itself lives in
 * TutorialUserData; two flags here only short-cut the questions about it.
 */
#include "tutorial/TutorialService.h"

#include "framework/RegisterService.h"
#include "framework/commands/GeneralCommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "tutorial/TutorialCommand.h"
#include "tutorial/overlays/TutorialOverlayManager.h"

namespace Corvane {

namespace {

const RegisterService<TutorialService> Registered;

} // namespace

/// Conditions of tutorials ask services: all have started by now.
eng::Task<> TutorialService::SetupBeforeActivate(const DependencyLocator&)
{
    RegisterAllCommands();
    if (m_HasAnyTutorials) {
        m_ManagerTemplate
            = co_await eng::load<TutorialOverlayManager>(Settings<TutorialCommonSetting>().OverlayManager);
        for (const eng::Asset<BaseTutorialOverlay>& overlay : m_FirstOverlays)
            co_await overlay;
    }
    // Set last: until then HasNothingToTeach() is false, so questions asked during setup go to the
    // user data.
    m_IsReady = true;
}

void TutorialService::DeActivate()
{
    // Setup only ever raises m_HasAnyTutorials, so a later run relies on it being cleared here.
    m_IsReady = m_HasAnyTutorials = false;
    m_ManagerTemplate = {};
    m_FirstOverlays.clear();
}

void TutorialService::RegisterAllCommands()
{
    auto& tutorialData = UserData<TutorialUserData>();
    const auto& tutorials = Settings<TutorialCmdSettingCollection>();
    const auto& events = Settings<GeneralCommandSetting>();
    int nextStep = 2; // of all tutorials, as analytics number them; the first is the page about privacy
    for (size_t i = 0; i < tutorials.GetChildCount(); ++i) {
        const TutorialSetting& tutorial = tutorials[i];
        // Tutorials of 3 and 4 steps start at 2 and 5, and the next at 9. Counted before any skip,
        // so finished or disabled tutorials keep their numbers and later ones don't shift.
        const int firstStep = std::exchange(nextStep, nextStep + static_cast<int>(tutorial.GetChildCount()));
        const bool isFinished = tutorialData.IsTutorialFinished(tutorial);
        if (!tutorial.CmdEnabled || (isFinished && !tutorial.m_StartUpCmdSetup.Repeatable))
            continue;
        if (!IsTrue(tutorial.ActivationCondition.get(), Context())) {
            // Goes straight to the user data, so no TutorialCompleted is published for a tutorial
            // that was never needed.
            tutorialData.SetTutorialFinished(tutorial);
            tutorialData.Save();
            continue;
        }
        const CommandEventId event = events.GetEvent(tutorial.m_Scenery, &SceneryEvents::ShowEvent);
        if (!event.IsValid() && tutorial.m_StartUpCmdSetup.Events.empty()) {
            eng::logError("no event starts the tutorial " + tutorial.GetName());
        } else {
            Service<ICommandService>().RegisterCommand(
                std::make_shared<TutorialCommand>(tutorial, event, firstStep));
            m_HasAnyTutorials = true;
            // Only the first step is loaded ahead; the count guards the access to it.
            if (tutorial.GetChildCount() > 0 && tutorial[0].PreLoadOnStart)
                m_FirstOverlays.push_back(tutorial[0].LoadOverlay());
        }
    }
}

void TutorialService::CreateServices(eng::Object& sceneRoot, ServiceFactory& services)
{
    if (m_ManagerTemplate)
        services.Add(eng::copy(*m_ManagerTemplate, &sceneRoot));
}

bool TutorialService::IsTutorialFinished(const TutorialSettingId& tutorial) const
{
    return HasNothingToTeach() || UserData<TutorialUserData>().IsTutorialFinished(tutorial);
}

bool TutorialService::IsStepFinished(
    const TutorialSettingId& tutorial, const TutorialStepSettingId& step) const
{
    return HasNothingToTeach() || UserData<TutorialUserData>().IsStepFinished(tutorial, step);
}

void TutorialService::SetTutorialFinished(const TutorialSettingId& tutorial)
{
    // A second call neither saves nor publishes again.
    if (IsTutorialFinished(tutorial))
        return;
    UserData<TutorialUserData>().SetTutorialFinished(tutorial);
    UserData<TutorialUserData>().Save();
    // Comes after the change, so a listener that asks already finds the tutorial finished.
    Messages::Publish(TutorialMessages::TutorialCompleted, tutorial);
}

void TutorialService::SetStepFinished(const TutorialSettingId& tutorial, const TutorialStepSettingId& step)
{
    // Finishing a tutorial drops its steps; without this check a late one would open a new
    // progress entry for it.
    if (IsTutorialFinished(tutorial))
        return;
    UserData<TutorialUserData>().SetStepFinished(tutorial, step);
    UserData<TutorialUserData>().Save();
}

} // namespace Corvane
