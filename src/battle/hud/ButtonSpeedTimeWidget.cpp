#include "battle/GameplayCommonSetting.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/data/Preferences.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "offers/IVipSystemService.h"
#include "ui/conditions/ConditionWrapperService.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Shows the game's speed and makes it faster, or slow again behind the fastest. Who wants it faster still
/// learns there how, now and then from an offer.
class ButtonSpeedTimeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ButtonSpeedTimeWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(ScenerySettingId, m_OfferScenery);
    FIELD(ConditionWrapperSettingId, m_OfferCondition);
    FIELD(eng::TimeSpan, m_OfferRest) = eng::TimeSpan::ofDays(7); // from one time to the next

    void Initialize(IContext&) override
    {
        m_Button->SetListener({this, &ButtonSpeedTimeWidget::ClickButton});
        Service<GameService>().SpeedChanged.add({this, &ButtonSpeedTimeWidget::OnSpeedChanged});
    }
    void OnShow(bool) override { OnSpeedChanged(Service<GameService>().CurrentGameSpeed()); }

    void OnSpeedChanged(float speed)
    {
        if (Service<GameService>().GameRunning()) // pauses leave the speed at which the game goes on
            m_Value->SetText(Format(speed));
    }
    static std::string Format(float speed) { return eng::formatForPlayer("{0:N1}x", speed); }

    void ClickButton()
    {
        const float before = Service<GameService>().CurrentGameSpeed();
        if (!Service<GameService>().GameRunning() || Service<GameService>().FastForward()
            || Service<IVipSystemService>().IsGoldActive())
            return;
        if (TakeOffer()) {
            Service<IFlyOverManager>().Hint(LocalizedTermId("SPEED_OFFER").GetTranslation());
            return Service<GameplayService>().OpenSceneryInGameplay(m_OfferScenery);
        }
        const MatchData* match = Service<GameplayService>().GetMatchData();
        const LocalizedTermId& hint = Settings<GameplayCommonSetting>().m_ClearStageForSpeedUnlock;
        if (match && !match->WasAlreadyFinished)
            Service<IFlyOverManager>().Hint(hint.GetTranslationFormatted(Format(before)));
    }

    bool TakeOffer() const
    {
        constexpr const char* LastKey = "SpeedOffer"; // unix seconds
        if (!Service<ConditionWrapperService>().IsTrue(m_OfferCondition))
            return false;
        const eng::DateTime now = Service<ITimeService>().UtcNow();
        const auto last = eng::DateTime::ofUnixSeconds(eng::Preferences::current().integer(LastKey));
        if ((now - last).magnitude() < m_OfferRest) // either way: the clock may have run ahead
            return false;
        eng::Preferences::current().set(LastKey, now.unixSeconds());
        return true;
    }
};

} // namespace Corvane
