/*
 * Compares the running player's castle with another saved one and carries out the choice between
 * them. Refresh reads the last entry of IOtherCastles into a temporary UserDocument, and Tell
 * writes the facts of both sides in the same way. The two buttons lead to Decide, which asks for
 * confirmation before it hands the castle to IOtherCastles. m_Castle links the two halves: it
 * holds the entry that was shown last.
 */
#include "castle/campaign/CastleSetting.h"
#include "castle/campaign/StageDataV2.h"
#include "core/ui/TextHandler.h"
#include "engine/app/App.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencyInventory.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/CommonData.h"
#include "userdata/IOtherCastles.h"
#include "userdata/IUser.h"
#include "userdata/UserDocument.h"
#include "userdata/time/ShortDate.h"

namespace Corvane {

/// Shows a castle that was played on its own beside the one that is played, and lets the player choose once.
class OtherCastleWidget final : public ScreenWidget {
    DESCRIBED(OtherCastleWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Text);
    FIELD(eng::Handle<eng::Object>, m_Group);
    FIELD(eng::Handle<TextHandler>, m_This);
    FIELD(eng::Handle<TextHandler>, m_Other);
    FIELD(eng::Handle<GuiButton>, m_KeepThis);
    FIELD(eng::Handle<GuiButton>, m_TakeOther);

    void start() override
    {
        m_KeepThis->AddListener({this, &OtherCastleWidget::OnKeepThis});
        m_TakeOther->AddListener({this, &OtherCastleWidget::OnTakeOther});
    }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        const std::vector<std::string>& castles = Service<IOtherCastles>().GetOtherCastles();
        // Hidden until everything below has worked, so an empty list or an exception from Load
        // leaves no half-filled comparison on the screen.
        m_Text->setActive(false);
        m_Group->setActive(false);
        if (castles.empty())
            return;
        m_Castle = castles.back();
        UserDocument other;
        other.Read(m_Castle);
        other.Load(nullptr); // a damaged one isn't shown
        m_This->SetText(Tell(Context().UserData(), Service<ITimeService>().UtcNow()));
        m_Other->SetText(Tell(other.GetLocator(), eng::DateTime(other.LastTime)));
        m_Text->setActive(true);
        m_Group->setActive(true);
    }
    // Takes a locator instead of the current user, so the same code serves the live player and the
    // document that was just read.
    std::string Tell(const DependencyLocator& player, eng::DateTime lastPlayed) const
    {
        const auto& stages = Settings<CastleSettingCollection>().MainCastleId->Stages;
        // This question searches the saved lists alone, so it can be put to the other document
        // without the look-ups that LoadData builds.
        const auto won = std::ranges::count_if(stages, [&](const StageSettingId& stage) {
            return player.Require<StageDataV2>()->WasStageClearedOnFirstStar(stage);
        });
        int coins = 0; // an evening on each device differs in little else
        for (const ItemPointer& item : player.Require<CurrencyInventory>()->GetSavedItems())
            if (item->GetSettingsID() == Settings<ItemSettingsCollection>().CoinID)
                coins += item->GetCount();
        const auto& clock = Service<ITimeService>();
        // ShortDate gets the plain time together with the clock, while the last argument is
        // already shifted by the time zone offset.
        return eng::format(eng::translate("CASTLES_FACTS"), player.Require<CommonData>()->GetLevel(), won,
            coins, ShortDate(lastPlayed, clock), lastPlayed + clock.TimeZoneOffset());
    }

    void OnKeepThis() { eng::detach(Decide("CASTLES_KEEP_ASK", &IOtherCastles::LetGo)); }
    void OnTakeOther() { eng::detach(Decide("CASTLES_TAKE_ASK", &IOtherCastles::GoOnWith)); }
    // The decision is a pointer to a member of IOtherCastles, so both buttons share the question,
    // the checks and the order of steps.
    eng::Task<> Decide(const char* question, void (IOtherCastles::*decision)(const std::string&))
    {
        // Taken before the wait and tested after it, because the widget may be gone by the time
        // the player answers.
        const eng::CancelToken life = eng::life(*this);
        // A copy, since a Refresh during the wait may put another castle into m_Castle. The
        // decision has to apply to the one that the player was asked about.
        const std::string castle = m_Castle;
        if (!co_await AskPlayer(Service<ISceneryService>(),
                Settings<GameScenerySettingCollection>().ConfirmDefaultButtonsScenery,
                eng::translate(question)))
            co_return;
        life.throwIfCancelled();
        (Service<IOtherCastles>().*decision)(castle);
        if (decision == &IOtherCastles::GoOnWith)
            eng::App::current().quit(); // the next start plays it
        else
            Refresh();
    }

    std::string m_Castle;
};

} // namespace Corvane
