/*
 * Promotes the other games listed in the settings: a button that leads to a screen, the screen
 * with one widget per enabled game, and a service behind both. A click on the button goes through
 * OpenCrossPromo to the scenery that the settings name; a click on a game goes through
 * OpenAppStorePage to its store page. The widgets keep pointers into CrossPromoSetting, so its
 * list of games must outlive them and stay unchanged.
 */
#include "cloud/promotion/CrossPromoSetting.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "framework/RegisterService.h"
#include "platform/IAnalyticService.h"
#include "platform/IPlatformUtilities.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {
namespace {

/// Tells players of the makers' other games.
class GameCrossPromoService final : public virtual Locatable, public UsesContext {
public:
    // Needs both an enabled game and a fulfilled condition: with all games disabled the answer is
    // no, whatever the condition says.
    bool CanShow() const
    {
        const auto& settings = Settings<CrossPromoSetting>();
        return !settings.GetAllPromoGames().empty() && IsTrue(settings.m_ShowCondition.get(), Context());
    }
    void OpenCrossPromo() const
    {
        Service<ISceneryService>().Show(Settings<CrossPromoSetting>().CrossPromoScenery);
        Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {"CrossPromoScreenOpen"});
    }
    void OpenAppStorePage(const PromoGameSetup& game) const
    {
        Service<IPlatformUtilities>().OpenAppStorePage(game.AndroidId);
        // A game without an event name still opens its page, but nothing is logged for it.
        if (!game.AnalOpen.empty())
            Service<IAnalyticService>().LogEvent(AnalyticModuleType::Game, {game.AnalOpen});
    }
};

const RegisterService<GameCrossPromoService> Registered;

} // namespace

/// Is there only while there are games to show.
class CrossPromoButtonWidget final : public ScreenWidget {
    DESCRIBED(CrossPromoButtonWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);

    void start() override { m_Button->SetListener({this, &CrossPromoButtonWidget::OnClicked}); }
    // Asked anew at each show, not in between: a condition that changes while the button is up
    // counts from the next OnShow.
    void OnShow(bool) override { m_Button->object().setActive(Service<GameCrossPromoService>().CanShow()); }
    void OnClicked() { Service<GameCrossPromoService>().OpenCrossPromo(); }
};

class CrossPromoGameWidget final : public ScreenWidget {
    DESCRIBED(CrossPromoGameWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<GuiButton>, m_Button);
    const PromoGameSetup* m_Game = nullptr;

    void Click() { Service<GameCrossPromoService>().OpenAppStorePage(*m_Game); }

public:
    void SetGame(const PromoGameSetup& game)
    {
        // Stored before the listener is set, so that Click doesn't meet the null that m_Game
        // starts with.
        m_Game = &game;
        m_Button->SetListener({this, &CrossPromoGameWidget::Click});
        // Nobody waits for the icon: the texts below are set at once, even if the image is still
        // loading.
        eng::detach(LoadSprite(m_Image, game.Icon));
        m_NameText->SetText(game.Name.GetTranslation(), game.NameColor);
        m_Description->SetText(game.Description.GetTranslation(), game.DescriptionColor);
    }
};

class CrossPromoScreen final : public SimpleScreen {
    DESCRIBED(CrossPromoScreen, SimpleScreen)
    FIELD(eng::Handle<CrossPromoGameWidget>, m_Widget); // the template
    FIELD(eng::Handle<eng::Object>, m_Root);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const std::vector<const PromoGameSetup*> games = Settings<CrossPromoSetting>().GetAllPromoGames();
        // One widget is asked for per game, so index i fits both lists in the loop.
        const auto widgets
            = PopulateChildWidgets(*m_Root, *m_Widget, games.size(), Widgets(), Surplus::Destroy);
        for (size_t i = 0; i < games.size(); ++i)
            widgets[i]->SetGame(*games[i]);
        return eng::finished();
    }
};

} // namespace Corvane
