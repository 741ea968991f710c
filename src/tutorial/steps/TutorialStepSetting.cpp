/*
 * Runs one tutorial step: Process applies the pre mods, dims the listed groups, awaits the kind's
 * own ProcessStep, restores the groups and applies the remaining mods. ProcessStep calls
 * ShowOverlay, which waits for a choice, the time or another scenery. An exception skips what
 * follows it, but the subscriptions still restore the groups and hide the overlay.
 */
#include "tutorial/steps/TutorialStepSetting.h"

#include "engine/tasks/Stopwatch.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Group.h"
#include "tutorial/overlays/TutorialOverlayManager.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"

namespace Corvane {

eng::Asset<BaseTutorialOverlay> TutorialStepSetting::LoadOverlay() const
{
    return m_UseOverlay ? eng::load<BaseTutorialOverlay>(m_Overlay) : eng::Asset<BaseTutorialOverlay>();
}

eng::Task<> TutorialStepSetting::Process(const IContextProvider& scenes, StepIs is) const
{
    if (is == StepIs::Known && !m_UseSkipProcess)
        co_return;
    co_await ProcessMods(PreProcessMods, scenes);
    {
        // The inner scope gives the groups their old alpha back before the post mods run.
        const eng::Subscription hidden = HideGroups(scenes);
        co_await ProcessStep(scenes, is);
    }
    co_await ProcessMods(PostProcessMods, scenes);
    co_await ProcessMods(EndProcessMods, scenes);
}

eng::Subscription TutorialStepSetting::HideGroups(const IContextProvider& scenes) const
{
    std::vector<std::pair<eng::Handle<eng::Group>, float>> groups; // with their alpha before
    for (const std::string& element : m_HideGroups) {
        auto& group = GetElement(InScene<ISceneryService>(scenes), element).getOrAdd<eng::Group>();
        groups.emplace_back(&group, group.alpha());
    }
    // Set only after every alpha has been read: a group listed twice at 1 stores 1 both times, not
    // 1 and then the dimmed value.
    for (const auto& [group, before] : groups)
        group->setAlpha(std::clamp(m_HideGroupsAlpha, 0.f, 1.f));
    return eng::Subscription([groups] {
        for (const auto& [group, before] : groups)
            if (group)
                group->setAlpha(before);
    });
}

eng::Task<int> TutorialStepSetting::ShowOverlay(
    const IContextProvider& scenes, StepIs is, Targets targets, std::function<bool()> isDone) const
{
    constexpr int Nothing = -1;
    // ButtonClickStep turns this -1 into index 0 and so presses its first button at once.
    if (!m_UseOverlay || is == StepIs::Known)
        co_return Nothing;
    const ISceneryService& sceneries = InScene<ISceneryService>(scenes);
    // Taken before the overlay is awaited, so that a change of scenery while it loads counts too.
    const ScenerySettingId scenery = sceneries.GetTopScenery();
    const eng::Handle<TutorialOverlayManager> manager(&InScene<TutorialOverlayManager>(scenes));
    TutorialOverlayData data;
    data.Mode = m_Mode;
    data.Targets = std::move(targets);
    data.Texts = m_TutorialTexts;
    data.Picture = m_Picture;
    const eng::Handle<BaseTutorialOverlay> overlay = co_await manager->Show(m_Overlay, data);
    // Returns before the subscription below exists, so a manual overlay stays up when the step
    // goes on.
    if (m_Mode == StepMode::Manual)
        co_return Nothing;

    const eng::Subscription shown([manager] {
        if (manager)
            manager->Hide();
    });
    const eng::Task<int> choice = overlay->Choice();
    eng::Stopwatch waited; // sleep gives nobody time to read
    // Without a time-out this stays 0 and never ends the wait; with 2 seconds to wait, half a
    // second gives 0.25.
    const auto progress
        = [&] { return data.HasTimeOut() ? static_cast<float>(waited.seconds()) / m_WaitTimeSeconds : 0; };
    co_await eng::until([&] {
        if (!choice.pending() || sceneries.GetTopScenery() != scenery)
            return true;
        if (data.HasTimeOut())
            overlay->OnProgressChange(std::clamp(progress(), 0.f, 1.f));
        return progress() >= 1 || (isDone && isDone());
    });
    // Checked before the scenery: a choice made counts even if the screen has changed as well.
    if (!choice.pending())
        co_return co_await choice;
    if (sceneries.GetTopScenery() != scenery)
        eng::throwCancelled();
    co_return 0;
}

} // namespace Corvane
