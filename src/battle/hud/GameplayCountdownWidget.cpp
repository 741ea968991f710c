#include "battle/hud/Countdown.h"
#include "battle/run/GameplayService.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// The clock of a battle that is lost when its time is up. The last seconds beat, and those that a wave
/// brings fly to the others.
class GameplayCountdownWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GameplayCountdownWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Clock); // hidden in battles that may take for ever
    FIELD(eng::Handle<TextHandler>, m_Time);
    FIELD(eng::Handle<eng::Rectangle>, m_Gain); // "+18"; begins beside the clock
    FIELD(eng::Handle<TextHandler>, m_GainText);
    FIELD(eng::Colour, m_NormalColor);
    FIELD(eng::Colour, m_WarningColor);
    FIELD(int, m_WarningSeconds) = 10;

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
        m_Clock->setActive(left.has_value());
        if (!left) {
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
        const bool isLate = seconds <= m_WarningSeconds;
        m_Time->SetText(eng::format("{0}:{1:00}", seconds / 60, seconds % 60));
        m_Time->GetLabel()->setColour(isLate ? m_WarningColor : m_NormalColor);
        if (isLate)
            Beat();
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
