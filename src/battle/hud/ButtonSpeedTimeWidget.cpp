#include "battle/GameplayCommonSetting.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/tasks/Time.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "inventory/ItemSettings.h"
#include "offers/IGameSpeedSettings.h"
#include "offers/IVipSystemService.h"
#include "ui/conditions/ConditionWrapperService.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Shows the game's speed and makes it faster, or slow again behind the fastest. Who wants it faster still
/// learns there how: a button comes for a moment that opens an offer, while the battle goes on.
class ButtonSpeedTimeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ButtonSpeedTimeWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(eng::Handle<eng::Object>, m_Offer);
    FIELD(eng::Handle<TextHandler>, m_OfferSpeed); // the fastest with the pass
    FIELD(ItemSettingsID, m_OfferPass);
    FIELD(ConditionWrapperSettingId, m_OfferCondition);
    FIELD(float, m_OfferTime) = 6; // real seconds
    float m_OfferTimeLeft = 0;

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
            || Service<IVipSystemService>().GetEffect<IGameSpeedSettings>())
            return; // with a pass there is nothing faster
        const MatchData* match = Service<GameplayService>().GetMatchData();
        if (!match)
            return;
        const LocalizedTermId& hint = Settings<GameplayCommonSetting>().m_ClearStageForSpeedUnlock;
        if (!match->WasAlreadyFinished)
            Service<IFlyOverManager>().Hint(hint.GetTranslationFormatted(Format(before)));
        else if (Service<ConditionWrapperService>().IsTrue(m_OfferCondition))
            ShowOffer(*match);
    }

    void ShowOffer(const MatchData& match)
    {
        const auto* pass = eng::as<const IGameSpeedSettings>(m_OfferPass.GetSettings());
        m_OfferSpeed->SetText(pass ? Format(pass->GetGameSpeeds(match.WasAlreadyFinished, false).y) : "");
        m_Offer->setActive(true);
        m_OfferTimeLeft = m_OfferTime;
        Service<IFlyOverManager>().Hint(LocalizedTermId("SPEED_OFFER").GetTranslation());
    }

    void OnUpdate(float, bool isTopScreen) override
    {
        if (m_OfferTimeLeft <= 0)
            return;
        m_OfferTimeLeft = isTopScreen ? m_OfferTimeLeft - eng::realFrameTime() : 0;
        m_Offer->setActive(m_OfferTimeLeft > 0);
    }
};

} // namespace Corvane
