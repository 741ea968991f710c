#include "core/ui/AnimationHandler.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Canvases.h"
#include "tutorial/overlays/BaseTutorialOverlay.h"
#include "tutorial/overlays/TutorialButtonObject.h"
#include "tutorial/overlays/TutorialHole.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// Shows the player where to tap, and tells why. All of its parts but the texts may be missing.
class TutorialOverlay final : public BaseTutorialOverlay {
    DESCRIBED(TutorialOverlay, BaseTutorialOverlay)
    FIELD(eng::Handle<TutorialButtonObject>, m_Button); // one for each target
    FIELD(eng::Handle<TutorialHole>, m_Hole); // round all targets
    FIELD(eng::Handle<eng::Rectangle>, m_Pointer); // on the first target
    FIELD(eng::Handle<eng::Rectangle>, m_Speech); // above the targets or below them, where there is more room
    FIELD(float, m_SpeechDistance) = 50;
    FIELD(float, m_HandSize) = 170; // of the pointer
    FIELD(std::vector<eng::Handle<TextHandler>>, m_TutorialTexts);
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar); // of the time-out
    FIELD(std::vector<eng::Handle<eng::Object>>, m_OtherObjects); // come when the hole has closed
    FIELD(
        std::vector<eng::Handle<AnimationHandler>>, m_OtherAnimations); // from then on, also in a paused game

    std::vector<eng::Handle<TutorialButtonObject>> m_Buttons;
    eng::Subscription m_BeforeDraw;

    void OnShow(bool) override
    {
        SetupButtons();
        if (m_ProgressBar)
            m_ProgressBar->object().setActive(Data().HasTimeOut());
        for (size_t i = 0; i < std::min(m_TutorialTexts.size(), Data().Texts.size()); ++i)
            m_TutorialTexts[i]->SetText(Data().Texts[i].GetTranslation());
        for (const eng::Handle<eng::Object>& object : m_OtherObjects)
            object->setActive(false);
        if (m_Speech)
            m_Speech->object().setActive(false);
        m_BeforeDraw = eng::Canvases::current().beforeDraw.subscribe({this, &TutorialOverlay::Follow});
        eng::detach(Animate(), [overlay = eng::Handle(this)](const std::exception_ptr& failure) {
            if (overlay)
                overlay->Fail(failure);
        });
    }
    void OnBeforeHide(bool, bool) override
    {
        m_BeforeDraw.end();
        m_CanvasGroup->setTakesPointers(false); // the screen below is free while this one fades
    }

    void SetupButtons()
    {
        if (!m_Button)
            return;
        m_Buttons = {m_Button};
        while (m_Buttons.size() < Data().Targets.size())
            m_Buttons.emplace_back(&eng::copy(*m_Button, m_Button->object().parent()));
        for (size_t i = 0; i < m_Buttons.size(); ++i) {
            m_Buttons[i]->Setup(
                static_cast<int>(i), i < Data().Targets.size() ? Data().Targets[i].get() : nullptr);
            m_Buttons[i]->Tapped.add({this, &TutorialOverlay::Choose});
            m_Buttons[i]->object().setActive(Data().WaitsForClick());
        }
    }

    eng::Task<> Animate()
    {
        const eng::CancelToken life = eng::life(*this);
        if (m_Hole) {
            SetInteractable(Data().HasTimeOut());
            co_await m_Hole->Animate();
            life.throwIfCancelled();
            SetInteractable(true);
        }
        for (const eng::Handle<eng::Object>& object : m_OtherObjects)
            object->setActive(true);
        if (m_Speech)
            m_Speech->object().setActive(!Data().Texts.empty());
        for (const eng::Handle<AnimationHandler>& animation : m_OtherAnimations)
            eng::detach(animation->PlayAnimationAsync(eng::Clock::Real));
    }
    void SetInteractable(bool interactable)
    {
        for (const eng::Handle<TutorialButtonObject>& button : m_Buttons)
            button->setInteractable(interactable);
    }

    void OnProgressChange(float progress) override
    {
        if (m_ProgressBar)
            m_ProgressBar->SetProgress(progress);
    }

    /// Just before it is drawn: the screen below may move.
    void Follow()
    {
        if (m_Buttons.empty() || Data().Targets.empty())
            return;
        eng::Vec2 low(FLT_MAX), high(-FLT_MAX);
        for (const eng::Handle<TutorialButtonObject>& button : m_Buttons) {
            if (!button->Follow())
                return Fail(std::make_exception_ptr(eng::Error(
                    eng::ErrorKind::InvalidState, "the element that the tutorial shows has gone")));
            const eng::Rect place = button->rectangle().areaInParent();
            low = glm::min(low, {place.x, place.y});
            high = glm::max(high, {place.right(), place.top()});
        }
        const eng::Rect room = m_Buttons.front()->rectangle().parent()->area();
        if (m_Hole)
            m_Hole->SetPlace({low.x + room.x, low.y + room.y, high.x - low.x, high.y - low.y});
        const eng::Rect pointedAt = m_Buttons[m_Buttons.size() / 2]->rectangle().areaInParent();
        const bool pointsDown = m_Pointer && pointedAt.y < m_HandSize; // there is no room for a hand below
        if (m_Pointer)
            PointAt(pointedAt, pointsDown);
        if (m_Speech)
            SpeakBeside(low, high + eng::Vec2(0, pointsDown ? m_HandSize : 0), room.size());
    }

    void PointAt(const eng::Rect& target, bool down) const
    {
        constexpr float FromEdge = 0.22f;
        const float y = target.y + target.height * (down ? 1 - FromEdge : FromEdge);
        m_Pointer->placeInParent(eng::Axis::Horizontal, target.centre().x, 0);
        m_Pointer->placeInParent(eng::Axis::Vertical, y, 0);
        m_Pointer->object().setLocalAngles(eng::Vec3(0, 0, down ? 180 : 0));
    }

    void SpeakBeside(eng::Vec2 low, eng::Vec2 high, eng::Vec2 room) const
    {
        const eng::Vec2 size = m_Speech->size();
        const float most = std::max(room.x - size.x - m_SpeechDistance, m_SpeechDistance);
        const float x = std::clamp((low.x + high.x - size.x) / 2, m_SpeechDistance, most);
        const bool isAbove = low.y + high.y < room.y;
        m_Speech->placeInParent(eng::Axis::Horizontal, x, size.x);
        m_Speech->placeInParent(eng::Axis::Vertical,
            isAbove ? high.y + m_SpeechDistance : low.y - m_SpeechDistance - size.y, size.y);
    }
};

} // namespace Corvane
