#include "core/ui/AnimationHandler.h"
#include "engine/motion/Animator.h"
#include "engine/tasks/Wait.h"
#include "ui/screens/ScreenWidget.h"

// What moves when a screen comes and goes.
namespace Corvane {

ENUMERATION(PlayAnimEvents, Everytime, OnAddToStack)

/// Plays its player's default clip when the screen is shown.
class ScreenAnimationWidget final : public ScreenWidget {
    DESCRIBED(ScreenAnimationWidget, ScreenWidget)
    FIELD(eng::Handle<eng::ClipPlayer>, m_Animation);
    FIELD(PlayAnimEvents, m_Event) = PlayAnimEvents::Everytime;
    bool m_PlayedOnStack = false; // since it was opened, however often others covered it

    void created() override { m_Animation->setPlaysByItself(false); }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_PlayedOnStack = false;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        if (m_Event == PlayAnimEvents::OnAddToStack && m_PlayedOnStack)
            return;
        m_PlayedOnStack = true;
        m_Animation->play();
    }
};

/// Plays a clip while the screen fades in, also in a paused game.
class AnimationPlayIndependent final : public ScreenWidget {
    DESCRIBED(AnimationPlayIndependent, ScreenWidget)
    FIELD(bool, m_WaitForAnimationEnd) = true; // the screen counts as shown only then
    FIELD(eng::AssetRef<eng::Clip>, m_AnimationClip);
    FIELD(eng::Handle<AnimationHandler>, m_Handler);

    eng::Task<> OnFadeIn() override
    {
        const eng::Task<> played = m_Handler->PlayAnimationAsync(m_AnimationClip, eng::Clock::Real);
        if (m_WaitForAnimationEnd)
            return played;
        eng::detach(played);
        return eng::finished();
    }
};

/// Brings an animator into one state as the screen comes, and into another one before it goes.
class AnimatorFadeWidget final : public ScreenWidget {
    DESCRIBED(AnimatorFadeWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Animator>, m_Animator);
    FIELD(std::string, m_OpenAction) = "Open";
    FIELD(float, m_OpenActionDuration) = 0.3f; // seconds that the screen waits for it
    FIELD(std::string, m_CloseAction) = "Close";
    FIELD(float, m_CloseActionDuration) = 0.5f;

    eng::Task<> OnFadeIn() override { return Play(m_OpenAction, m_OpenActionDuration); }
    eng::Task<> OnFadeOut() override { return Play(m_CloseAction, m_CloseActionDuration); }

    eng::Task<> Play(std::string state, float seconds)
    {
        if (!m_Animator)
            co_return;
        m_Animator->play(state);
        co_await eng::delay(seconds, eng::Clock::Game, eng::life(*this));
    }
};

} // namespace Corvane
