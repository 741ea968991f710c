#include "ads/IAnalyticGameService.h"
#include "core/ui/AnimationHandler.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Button.h"
#include "tutorial/overlays/BaseTutorialOverlay.h"
#include "ui/widgets/BaseTextRevealer.h"

namespace Corvane {

/// How analytics call the moment at which the player goes on from a stop.
struct FilmStop {
    DESCRIBED(FilmStop)
    FIELD(int, Number) = 0;
    FIELD(std::string, Name);
};

/// A little film that explains something. It stops at the times that its designer has set, and goes on with
/// the player's tap.
class AnimatedTutorialOverlay final : public BaseTutorialOverlay {
    DESCRIBED(AnimatedTutorialOverlay, BaseTutorialOverlay)
    FIELD(eng::Handle<AnimationHandler>, m_AnimationHandler); // none: it is over at once
    FIELD(std::vector<float>, m_ContinueTimes); // seconds of play from one stop to the next
    FIELD(std::vector<FilmStop>, m_Stops); // one for each of them; none: analytics don't hear of them
    FIELD(eng::Handle<eng::Button>, m_Button); // goes on; only there while it stands
    FIELD(eng::Handle<eng::Button>, m_SkipButton); // to the next stop; may be none
    FIELD(std::vector<eng::Handle<TextHandler>>, m_TutorialTexts);
    FIELD(std::vector<eng::Handle<BaseTextRevealer>>, m_TextRevealers);
    bool m_ContinuePlay = false, m_SkipRequested = false;

    void OnShow(bool) override
    {
        ShowTexts(m_TutorialTexts);
        for (const eng::Handle<BaseTextRevealer>& text : m_TextRevealers)
            text->Play();
        m_Button->object().setActive(false);
        m_Button->clicked.add({this, &AnimatedTutorialOverlay::OnContinue});
        if (m_SkipButton)
            m_SkipButton->clicked.add({this, &AnimatedTutorialOverlay::OnSkip});
        Run(Play());
    }
    void OnContinue()
    {
        if (!BaseTextRevealer::Complete(m_TextRevealers))
            m_ContinuePlay = true;
    }
    void OnSkip() { m_SkipRequested = true; }

    eng::Task<> Play()
    {
        const eng::CancelToken life = eng::life(*this);
        if (!m_AnimationHandler)
            co_return Choose(0);
        m_AnimationHandler->ResetToStart();
        m_AnimationHandler->PlayAnimation();
        float played = 0;
        for (size_t i = 0; i < m_ContinueTimes.size(); ++i) {
            const float part = m_ContinueTimes[i];
            float left = part;
            co_await PlayUntil([&left] { return (left -= eng::frameTime()) <= 0; });
            played += part;
            m_AnimationHandler->SeekToTime(played);
            m_AnimationHandler->Pause();
            m_Button->object().setActive(true);
            m_ContinuePlay = false;
            co_await eng::until([this] { return m_ContinuePlay; }, life);
            TellStop(i);
            m_Button->object().setActive(false);
            m_AnimationHandler->Resume();
        }
        co_await PlayUntil([this] { return !m_AnimationHandler->IsPlaying(); });
        m_AnimationHandler->ResetToEnd(); // also when the rest was skipped: it fades with its last picture
        BaseTextRevealer::Complete(m_TextRevealers);
        Choose(0);
    }
    void TellStop(size_t index) const
    {
        if (index < m_Stops.size())
            Service<IAnalyticGameService>().TutorialStep(m_Stops[index].Number, m_Stops[index].Name);
        else if (!m_Stops.empty())
            eng::logError("analytics have no name for stop " + std::to_string(index + 1) + " of the film "
                + object().name());
    }
    /// Or until the player skips the rest of that part.
    eng::Task<> PlayUntil(std::function<bool()> isOver)
    {
        const eng::CancelToken life = eng::life(*this);
        m_SkipRequested = false;
        if (m_SkipButton)
            m_SkipButton->object().setActive(true);
        co_await eng::until([&] { return m_SkipRequested || isOver(); }, life);
        if (m_SkipButton)
            m_SkipButton->object().setActive(false);
    }
};

} // namespace Corvane
