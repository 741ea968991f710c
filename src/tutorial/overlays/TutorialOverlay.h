#pragma once

#include "core/ui/AnimationHandler.h"
#include "core/ui/TextHandler.h"
#include "tutorial/overlays/BaseTutorialOverlay.h"
#include "tutorial/overlays/TutorialButtonObject.h"
#include "tutorial/overlays/TutorialHole.h"
#include "ui/widgets/BaseTextRevealer.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// Shows the player where to tap, and tells why. All of its parts but the texts may be missing.
class TutorialOverlay : public BaseTutorialOverlay {
    DESCRIBED(TutorialOverlay, BaseTutorialOverlay)
    FIELD(eng::Handle<TutorialButtonObject>, m_Button); // one for each target
    FIELD(eng::Handle<TutorialHole>, m_Hole); // round all targets
    FIELD(eng::Handle<eng::Rectangle>, m_Pointer); // on the first target
    FIELD(eng::Handle<eng::Rectangle>, m_Speech); // above the targets or below them, where there is more room
    FIELD(float, m_SpeechDistance) = 50;
    FIELD(float, m_HandSize) = 170; // of the pointer
    FIELD(bool, m_ComesFromAbove) = false; // hand and speech; else only where there is no room below
    FIELD(std::vector<eng::Handle<TextHandler>>, m_TutorialTexts);
    FIELD(std::vector<eng::Handle<BaseTextRevealer>>, m_TextRevealers); // begin when the hole has closed
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar); // of the time-out
    FIELD(std::vector<eng::Handle<eng::Object>>, m_OtherObjects); // come when the hole has closed
    FIELD(std::vector<eng::Handle<AnimationHandler>>, m_OtherAnimations); // then too, even in a pause

protected:
    void OnShow(bool isOnTop) override;
    void OnBeforeHide(bool stayOnStack, bool isOnTop) override;
    void OnTapped(int target);
    virtual void OnChosen(int target) { Choose(target); }
    virtual bool CoversTargets() const { return true; } // what the player taps lies over them
    void SetInteractable(bool interactable); // whether it takes taps

private:
    void SetupButtons();
    eng::Task<> Animate();
    void OnProgressChange(float progress) override;
    void Follow(); // the targets, just before they are drawn: the screen below may move
    float PointAt(const eng::Rect& target) const; // how far the hand reaches above it; negative: below
    void SpeakBeside(eng::Vec2 low, eng::Vec2 high, eng::Vec2 room) const;

    std::vector<eng::Handle<TutorialButtonObject>> m_Buttons;
    eng::Subscription m_BeforeDraw;
};

} // namespace Corvane
