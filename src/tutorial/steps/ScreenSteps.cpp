#include "engine/input/Input.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"
#include "events/IEventeryService.h"
#include "settings/CheckedClass.h"
#include "tutorial/steps/TutorialStepSetting.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"

// Steps that lead through screens.
namespace Corvane {

namespace {

/// Screens may fill their lists a moment after they have opened. One that is covered meanwhile shows them
/// when the tutorial comes again.
eng::Task<> WaitForElements(const ISceneryService& sceneries, std::vector<std::string> names)
{
    constexpr double Patience = 3; // real seconds
    const double end = eng::sinceStart() + Patience;
    const ScenerySettingId scenery = sceneries.GetTopScenery();
    co_await eng::until([&] {
        const ScreenView* screen = sceneries.GetTopScreen();
        return eng::sinceStart() >= end || sceneries.GetTopScenery() != scenery
            || (screen && std::ranges::all_of(names, [screen](const std::string& name) {
                   return FindElement(screen->object(), name) != nullptr;
               }));
    });
    if (sceneries.GetTopScenery() != scenery)
        eng::throwCancelled();
}

/// The one in that element, or the element itself, that a finger would press there but for the overlay: not
/// what its list has scrolled away, below another part of the screen.
GuiButton* FindButtonAt(const ScreenView& screen, const eng::Object& element, eng::Vec2 pixel)
{
    std::vector<eng::PointerHit> hits;
    eng::Canvases::current().hits(pixel, hits);
    const auto top = std::ranges::find_if(
        hits, [&](const eng::PointerHit& hit) { return hit.element->object().isBelow(screen.object()); });
    auto* button = top == hits.end() ? nullptr : top->element->object().above<GuiButton>();
    return button && button->object().isBelow(element) && button->isInteractable() ? button : nullptr;
}

} // namespace

/// Presses a button once the player has tapped it, or one of several. For who knows the step it is pressed at
/// once.
class ButtonClickStep final : public TutorialStepSetting {
    DESCRIBED(ButtonClickStep, TutorialStepSetting)
    FIELD(std::vector<std::string>, m_Buttons); // by their names
    FIELD(ScenerySettingId, m_EnsureScenery); // where the buttons are; empty: wherever the player is
    FIELD(float, m_WaitAfterAction) = 0; // seconds

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        auto& sceneries = InScene<ISceneryService>(scenes);
        co_await eng::until([&] { return !sceneries.IsProcessRunning(); });
        if (!m_EnsureScenery.IsEmpty() && sceneries.GetTopScenery() != m_EnsureScenery)
            co_await sceneries.Show(m_EnsureScenery).WaitForShow();
        co_await WaitForElements(sceneries, m_Buttons);
        Targets targets;
        for (const std::string& button : m_Buttons)
            targets.emplace_back(&eng::Rectangle::require(GetButton(sceneries, button).object()));
        const int chosen = co_await ShowOverlay(scenes, is, std::move(targets));
        Press(GetButton(sceneries, m_Buttons.at(static_cast<size_t>(std::max(chosen, 0)))));
        if (m_WaitAfterAction > 0)
            co_await eng::delay(m_WaitAfterAction);
    }
};
const NeededMembers<ButtonClickStep> NeededToClick{"m_Buttons"};

class GoToStep final : public TutorialStepSetting {
    DESCRIBED(GoToStep, TutorialStepSetting)
    FIELD(ScenerySettingId, m_GoToScenery);

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        co_await InScene<ISceneryService>(scenes).Show(m_GoToScenery).WaitForShow();
    }
};

class TutorialGoToEventeryGroup final : public TutorialStepSetting {
    DESCRIBED(TutorialGoToEventeryGroup, TutorialStepSetting)
    FIELD(EventeryGroupSettingId, m_EventGroup);

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        co_await InScene<IEventeryService>(scenes).OpenGroupScenery(m_EventGroup);
    }
};

class CloseSceneryStep final : public TutorialStepSetting {
    DESCRIBED(CloseSceneryStep, TutorialStepSetting)
    FIELD(ScenerySettingId, m_CloseScenery); // if it's on top then

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        if (auto& sceneries = InScene<ISceneryService>(scenes); sceneries.GetTopScenery() == m_CloseScenery)
            co_await sceneries.Close(m_CloseScenery);
    }
};

/// Introduces a button that has just come to the screen.
class NewFeatureStep final : public TutorialStepSetting {
    DESCRIBED(NewFeatureStep, TutorialStepSetting)
    FIELD(std::string, m_Button); // by its name

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        const auto& sceneries = InScene<ISceneryService>(scenes);
        co_await WaitForElements(sceneries, {m_Button});
        GuiButton& button = GetButton(sceneries, m_Button);
        co_await ShowOverlay(scenes, is, {&eng::Rectangle::require(button.object())});
    }
};
const NeededMembers<NewFeatureStep> NeededToIntroduce{"m_Button"};

/// Says a word about an element of the screen. A tap anywhere ends it; one on a button of the element presses
/// that, too.
class ExplainStep final : public TutorialStepSetting {
    DESCRIBED(ExplainStep, TutorialStepSetting)
    FIELD(std::string, m_Element); // by its name

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        const auto& sceneries = InScene<ISceneryService>(scenes);
        co_await WaitForElements(sceneries, {m_Element});
        const eng::Handle<eng::Object> element(&GetElement(sceneries, m_Element));
        const int chosen = co_await ShowOverlay(scenes, is, {&eng::Rectangle::require(*element)});
        const ScreenView* screen = sceneries.GetTopScreen();
        if (chosen >= 0 && element && screen)
            if (GuiButton* button = FindButtonAt(*screen, *element, eng::Input::current().position()))
                Press(*button);
    }
};
const NeededMembers<ExplainStep> NeededToExplain{"m_Element"};

/// Only its overlay's texts.
class StoryStep final : public TutorialStepSetting {
    DESCRIBED(StoryStep, TutorialStepSetting)

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
    }
};

} // namespace Corvane
