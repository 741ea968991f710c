#include "engine/tasks/Join.h"
#include "engine/ui/Tweens.h"
#include "tutorial/TutorialDataModifier.h"
#include "tutorial/TutorialService.h"

// What tutorials do to the elements of a screen. One that isn't there fails them before anything has changed.
namespace Corvane {

namespace {

template <class Element>
std::vector<Element*> Find(
    const TutorialReferences<Element>& known, const std::vector<TutorialItemGuidReference>& ids)
{
    std::vector<Element*> elements;
    for (const TutorialItemGuidReference& id : ids)
        elements.push_back(&known.Get(id));
    return elements;
}

} // namespace

/// Makes a button unseen, until it's punched in.
class HideButton final : public TutorialDataModifier {
    DESCRIBED(HideButton, TutorialDataModifier)
    FIELD(TutorialItemGuidReference, m_ReferenceButton);

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        if (eng::Group* group
            = InScene<TutorialService>(scenes).Buttons.Get(m_ReferenceButton).GetCanvasGroup())
            group->setAlpha(0);
        return eng::finished();
    }
};

/// The entrance of a button that is new.
class DoPunchInAnimation final : public TutorialDataModifier {
    DESCRIBED(DoPunchInAnimation, TutorialDataModifier)
    FIELD(TutorialItemGuidReference, m_ReferenceButton);
    FIELD(float, m_DelayAfter) = 0.32f; // real seconds, as all of it

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        const IButtonReference& button = InScene<TutorialService>(scenes).Buttons.Get(m_ReferenceButton);
        eng::Group* group = button.GetCanvasGroup();
        if (!group)
            co_return;
        eng::Object& object = button.GetTransform().object();
        object.setLocalScale(eng::Vec3(0));
        group->setAlpha(1);
        const eng::Sequence entrance = eng::tween::sequence();
        entrance.append(eng::tween::scale(object, 1, 0.3).ease(eng::Ease::OutBack));
        entrance.append(eng::tween::punchScale(object, eng::Vec3(0.15f), 0.25, 2, 1));
        entrance.interval(m_DelayAfter);
        co_await entrance.on(eng::Clock::Real).ended();
    }
};

class SetButtonsModifier final : public TutorialDataModifier {
    DESCRIBED(SetButtonsModifier, TutorialDataModifier)
    FIELD(std::vector<TutorialItemGuidReference>, m_Buttons);
    FIELD(bool, m_Interactable) = true;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        for (IButtonReference* button : Find(InScene<TutorialService>(scenes).Buttons, m_Buttons))
            button->SetInteractable(m_Interactable);
        return eng::finished();
    }
};

class SetCanvasGroup final : public TutorialDataModifier {
    DESCRIBED(SetCanvasGroup, TutorialDataModifier)
    FIELD(std::vector<TutorialItemGuidReference>, m_CanvasGroups);
    FIELD(float, m_CanvasGroupAlpha) = 1;

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        for (eng::Group* group : Find(InScene<TutorialService>(scenes).Groups, m_CanvasGroups))
            group->setAlpha(std::clamp(m_CanvasGroupAlpha, 0.f, 1.f));
        return eng::finished();
    }
};

class SetScrollRect final : public TutorialDataModifier {
    DESCRIBED(SetScrollRect, TutorialDataModifier)
    FIELD(std::vector<TutorialItemGuidReference>, m_ScrollRects);
    FIELD(eng::Vec2, m_NormalizedPosition) { 0 }; // 1: the top or the right end
    FIELD(bool, m_UseAnimation) = false;
    FIELD(float, m_Duration) = 0.5f; // real seconds

    eng::Task<> Process(const IContextProvider& scenes) const override
    {
        std::vector<eng::Task<>> moves;
        for (eng::ScrollView* list : Find(InScene<TutorialService>(scenes).ScrollViews, m_ScrollRects))
            if (m_UseAnimation)
                moves.push_back(
                    eng::tween::scroll(*list, m_NormalizedPosition, static_cast<double>(m_Duration))
                        .ease(eng::Ease::InOutCubic)
                        .on(eng::Clock::Real)
                        .ended());
            else
                list->setNormalisedPosition(m_NormalizedPosition);
        return eng::all(std::move(moves));
    }
};

} // namespace Corvane
