/*
 * Modifiers that hide, animate, enable, fade or scroll elements which the settings name. Their
 * Process() finds the elements through the scenery service and changes them directly. It returns a
 * finished task when the change is immediate, or one that lasts as long as the animation, so that
 * the caller can wait for it. Former states aren't remembered: undoing a change takes another
 * modifier.
 */
#include "engine/tasks/Join.h"
#include "engine/ui/Tweens.h"
#include "tutorial/TutorialDataModifier.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"
#include "ui/widgets/GuiButton.h"

// What tutorials do to the elements of a screen. One that isn't there fails them before anything has changed.
namespace Corvane {

namespace {

eng::Object& Element(const IContextProvider& scenes, const std::string& name)
{
    return GetElement(InScene<ISceneryService>(scenes), name);
}

// Finds all of them before the caller touches the first, so a wrong name late in the list leaves
// the earlier elements as they were.
std::vector<eng::Object*> Elements(const IContextProvider& scenes, const std::vector<std::string>& names)
{
    std::vector<eng::Object*> elements;
    for (const std::string& name : names)
        elements.push_back(&Element(scenes, name));
    return elements;
}

// Never returns null: an element without a list throws, with its name in the message.
eng::ScrollView& ListIn(const eng::Object& element)
{
    if (auto* list = element.below<eng::ScrollView>())
        return *list;
    throw eng::Error(eng::ErrorKind::InvalidState, element.name() + " doesn't scroll");
}

} // namespace

/// Makes a button unseen, until it's punched in.
class HideButton final : public TutorialDataModifier {
    DESCRIBED(HideButton, TutorialDataModifier)
    FIELD(std::string, m_Button);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        // Only the alpha changes; DoPunchInAnimation later sets the same group back to 1.
        Element(scenes, m_Button).getOrAdd<eng::Group>().setAlpha(0);
        return eng::finished();
    }
};

/// The entrance of a button that is new.
class DoPunchInAnimation final : public TutorialDataModifier {
    DESCRIBED(DoPunchInAnimation, TutorialDataModifier)
    FIELD(std::string, m_Button);
    FIELD(float, m_DelayAfter) = 0.32f; // real seconds, as all of it

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        eng::Object& button = Element(scenes, m_Button);
        // Shrunk to nothing before the alpha returns, so the button doesn't flash up at full size
        // ahead of its entrance.
        button.setLocalScale(eng::Vec3(0));
        button.getOrAdd<eng::Group>().setAlpha(1);
        const eng::Sequence entrance = eng::tween::sequence();
        // The parts run one after the other: with the default delay the task ends after 0.3 + 0.25
        // + 0.32 = 0.87 seconds.
        entrance.append(eng::tween::scale(button, 1, 0.3).ease(eng::Ease::OutBack));
        entrance.append(eng::tween::punchScale(button, eng::Vec3(0.15f), 0.25, 2, 1));
        entrance.interval(m_DelayAfter);
        // On the real clock, so the entrance also plays while the game is paused.
        co_await entrance.on(eng::Clock::Real).ended();
    }
};

class SetButtonsModifier final : public TutorialDataModifier {
    DESCRIBED(SetButtonsModifier, TutorialDataModifier)
    FIELD(std::vector<std::string>, m_Buttons);
    FIELD(bool, m_Interactable) = true;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        // Two passes: the buttons are all found first, and only then is one switched.
        std::vector<GuiButton*> buttons;
        for (const std::string& name : m_Buttons)
            buttons.push_back(&GetButton(InScene<ISceneryService>(scenes), name));
        for (GuiButton* button : buttons)
            button->setInteractable(m_Interactable);
        return eng::finished();
    }
};

class SetCanvasGroup final : public TutorialDataModifier {
    DESCRIBED(SetCanvasGroup, TutorialDataModifier)
    FIELD(std::vector<std::string>, m_CanvasGroups);
    FIELD(float, m_CanvasGroupAlpha) = 1;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        // Values outside the range are cut, so 1.5 counts as 1 and -0.2 as 0.
        for (eng::Object* element : Elements(scenes, m_CanvasGroups))
            element->getOrAdd<eng::Group>().setAlpha(std::clamp(m_CanvasGroupAlpha, 0.f, 1.f));
        return eng::finished();
    }
};

class SetScrollRect final : public TutorialDataModifier {
    DESCRIBED(SetScrollRect, TutorialDataModifier)
    FIELD(std::vector<std::string>, m_ScrollRects);
    FIELD(eng::Vec2, m_NormalizedPosition) { 0 }; // 1: the top or the right end
    FIELD(bool, m_UseAnimation) = false;
    FIELD(float, m_Duration) = 0.5f; // real seconds

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        // Stays empty without animation, as the lists then jump at once. Animated lists move side
        // by side: three of them take 0.5 seconds by default, not 1.5.
        std::vector<eng::Task<>> moves;
        for (const eng::Object* element : Elements(scenes, m_ScrollRects))
            if (eng::ScrollView& list = ListIn(*element); m_UseAnimation)
                moves.push_back(Move(list, m_NormalizedPosition, m_Duration));
            else
                list.setNormalisedPosition(m_NormalizedPosition);
        return eng::all(std::move(moves));
    }

public:
    // Public and static because ScrollToElement moves its list in the same way.
    static eng::Task<> Move(eng::ScrollView& list, eng::Vec2 position, float seconds)
    {
        return eng::tween::scroll(list, position, static_cast<double>(seconds))
            .ease(eng::Ease::InOutCubic)
            .on(eng::Clock::Real)
            .ended();
    }
};

/// Brings an element of a list into the middle of what is seen.
class ScrollToElement final : public TutorialDataModifier {
    DESCRIBED(ScrollToElement, TutorialDataModifier)
    FIELD(std::string, m_ScrollRect);
    // Looked up by its own name, not below m_ScrollRect, so the settings have to name an element
    // of that list.
    FIELD(std::string, m_Target);
    FIELD(bool, m_UseAnimation) = false;
    FIELD(float, m_Duration) = 0.5f; // real seconds

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        eng::ScrollView& list = ListIn(Element(scenes, m_ScrollRect));
        // Both lookups and the position come before any movement, so a missing target leaves the
        // list where it was.
        const eng::Vec2 position = list.positionCentredOn(eng::Rectangle::require(Element(scenes, m_Target)));
        if (m_UseAnimation)
            return SetScrollRect::Move(list, position, m_Duration);
        list.setNormalisedPosition(position);
        return eng::finished();
    }
};

} // namespace Corvane
