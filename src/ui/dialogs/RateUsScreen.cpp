#include "core/Lifecycle.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "quests/IRateUs.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Asks whether the player likes the game: who does is led to the platform's review, who doesn't is thanked.
/// Only its buttons close it.
class RateUsScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(RateUsScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_State1Question);
    FIELD(eng::Handle<eng::Object>, m_State3HelpUs);
    FIELD(eng::Handle<eng::Object>, m_State4WriteReview);
    FIELD(eng::Handle<GuiButton>, m_S1YesButton);
    FIELD(eng::Handle<GuiButton>, m_S1NoButton);
    FIELD(eng::Handle<GuiButton>, m_S4ReviewUsButton);
    FIELD(std::vector<eng::Handle<GuiButton>>, m_CloseButtons); // one for each state
    FIELD(ScenerySettingId, m_Scenery); // its own
    IRateUs* m_RateUs = nullptr; // while it's shown
    bool m_CanClose = false;

    void Initialize(IContext&) override
    {
        m_S1YesButton->SetListener({this, &RateUsScreen::OnLiked});
        m_S1NoButton->SetListener({this, &RateUsScreen::OnNotLiked});
        m_S4ReviewUsButton->SetListener({this, &RateUsScreen::OnReview});
        for (const eng::Handle<GuiButton>& button : m_CloseButtons)
            button->SetListener({this, &RateUsScreen::Close});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_RateUs = dataDelivery.Require<IRateUs>();
        m_CanClose = false;
        ShowOnly(m_State1Question);
        return eng::finished();
    }
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(m_CanClose); }

    void ShowOnly(const eng::Handle<eng::Object>& state)
    {
        GuiButton::Rest(); // another question stands there now
        for (const auto& one : {m_State1Question, m_State3HelpUs, m_State4WriteReview})
            one->setActive(one == state);
    }

    void OnLiked() { ShowOnly(m_State4WriteReview); }
    void OnNotLiked()
    {
        m_RateUs->NotLikeGame();
        ShowOnly(m_State3HelpUs);
    }
    void OnReview() { eng::detach(Review()); }
    void Close()
    {
        m_CanClose = true;
        eng::detach(Service<ISceneryService>().Close(m_Scenery));
    }

    eng::Task<> Review()
    {
        constexpr double TimeForReview = 5; // seconds; nothing tells when the platform's window has closed
        m_RateUs->OpenNativeReview();
        {
            const eng::Subscription blocked = Service<IInputBlockingService>().Block();
            co_await eng::delay(TimeForReview, eng::Clock::Game, eng::life(*this));
        }
        Close();
    }
};

} // namespace Corvane
