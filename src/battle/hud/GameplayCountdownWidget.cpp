#include "battle/hud/Countdown.h"
#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The clock of a battle that is lost when its time is up. The last seconds are large, in its place, and
/// those that a wave brings fly to the others.
class GameplayCountdownWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GameplayCountdownWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Clock); // hidden in battles that may take for ever
    FIELD(eng::Handle<eng::Object>, m_RunClock); // tells there instead how long they have lasted
    FIELD(eng::Handle<TextHandler>, m_Time);
    FIELD(eng::Handle<eng::Rectangle>, m_Gain); // "+18"; begins beside the clock
    FIELD(eng::Handle<TextHandler>, m_GainText);
    FIELD(eng::Handle<TextHandler>, m_Last); // the last seconds
    FIELD(LocalizedTermId, m_LateText); // in the place of "0"
    FIELD(int, m_LastSeconds) = 10;

    const GameplayService* m_Battle = nullptr;
    Countdown m_Countdown;
    int m_ShownGain = 0;
    eng::Vec2 m_GainPlace{0};

    void Initialize(IContext& context) override
    {
        m_Battle = &context.Service<GameplayService>();
        m_GainPlace = m_Gain->position();
    }

    void OnUpdate(float, bool isTopScreen) override
    {
        const std::optional<float> left = m_Battle->GetSecondsLeft();
        m_RunClock->setActive(!left);
        if (!left) {
            m_Clock->setActive(false);
            m_Last->object().setActive(false);
            HideGain();
            m_Countdown = {};
            return;
        }
        if (!isTopScreen)
            return; // a choice of cards lies before it
        if (m_Countdown.Advance(*left))
            ShowSecond();
        if (std::exchange(m_ShownGain, m_Countdown.Gained) < m_Countdown.Gained)
            ShowGain();
    }

    void ShowSecond()
    {
        const int seconds = m_Countdown.Shown;
        const bool isLast = seconds <= m_LastSeconds && m_Countdown.Gained == 0;
        m_Clock->setActive(!isLast);
        m_Last->object().setActive(isLast);
        m_Time->SetText(eng::format("{0}:{1:00}", seconds / 60, seconds % 60));
        if (!isLast)
            return;
        m_Last->SetText(seconds > 0 ? std::to_string(seconds) : m_LateText.GetTranslation());
        eng::tween::kill(m_Last->object());
        m_Last->object().setLocalScale(eng::Vec3(0));
        eng::tween::scale(m_Last->object(), 1, 0.4).ease(eng::Ease::OutBack).on(eng::Clock::Real);
    }
    void Beat()
    {
        eng::tween::complete(*m_Clock);
        eng::tween::punchScale(*m_Clock, eng::Vec3(0.25f), 0.3);
    }

    void ShowGain()
    {
        constexpr double GrowSeconds = 0.3, FlySeconds = 0.5;
        HideGain();
        ShowSecond(); // the clock is back, for them to fly to
        m_GainText->SetText("+" + std::to_string(m_Countdown.Gained));
        m_Gain->setPosition(m_GainPlace);
        eng::Object& gain = m_Gain->object();
        gain.setLocalScale(eng::Vec3(0));
        gain.setActive(true);
        eng::tween::scale(gain, 1, GrowSeconds).ease(eng::Ease::OutBack);
        eng::tween::position(*m_Gain, eng::Vec2(0), FlySeconds)
            .delay(GrowSeconds)
            .ease(eng::Ease::InQuad)
            .onCompleted({this, &GameplayCountdownWidget::AddGain});
    }
    void AddGain()
    {
        HideGain();
        m_Countdown.AddGain();
        m_ShownGain = 0;
        ShowSecond();
        Beat();
    }
    void HideGain()
    {
        eng::tween::kill(m_Gain->object());
        m_Gain->object().setActive(false);
    }
};

} // namespace Corvane
