/*
 * Runs the screen from which a player enters a dungeon. Setup picks the event and puts the stage
 * into the world, which the later steps rely on; OnShow then follows the event service and the
 * running dungeon, and their changes lead to Refresh. Refresh reads everything anew from the
 * setting and, when the dungeon is open, from its behaviour. OnUpdate fits the camera between the
 * head and the bottom and pins the labels to the floors. The button pays first, and entering
 * follows from the payment.
 */
#include "abilities/loot/RollTableService.h"
#include "battle/hud/StageHeroes.h"
#include "engine/text/Texts.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/dungeon/DungeonShaft.h"
#include "events/eventery/EventData.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// One of the day's tickets, or the place of one that is spent.
class DungeonTicketWidget final : public ScreenWidget {
    DESCRIBED(DungeonTicketWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Ticket);

public:
    void Show(bool isThere) { m_Ticket->setActive(isThere); }
};

/// The way on: the floors of the next run, what they may bring, and the tickets of the day. While the
/// dungeon is closed it tells when it opens.
class DungeonScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(DungeonScreen, SimpleScreen)
    FIELD(eng::AssetRef<eng::Object>, m_Stage); // the floors behind it
    FIELD(EventeryEventSettingId, m_Event); // unless another one is asked for
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TimerWidget>, m_EndTimer);
    FIELD(eng::Handle<eng::Object>, m_EndGroup);
    FIELD(eng::Handle<GuiButton>, m_InfoButton);
    FIELD(eng::Handle<eng::Object>, m_Plates);
    FIELD(eng::Handle<eng::Object>, m_Open);
    FIELD(eng::Handle<eng::Object>, m_Closed); // in its place
    FIELD(std::vector<eng::Handle<eng::Rectangle>>, m_Corners); // of the floors, from the next one on
    FIELD(std::vector<eng::Handle<TextHandler>>, m_Floors); // their numbers
    FIELD(eng::Handle<eng::Rectangle>, m_Head); // the floors lie between these two
    FIELD(eng::Handle<eng::Rectangle>, m_Bottom);
    FIELD(eng::Handle<TextHandler>, m_Best);
    FIELD(eng::Handle<eng::Rectangle>, m_BestGroup);
    FIELD(eng::Handle<eng::Object>, m_SentBack); // tells why the next floor was won before
    FIELD(eng::Handle<eng::Object>, m_SpoilsContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_Spoils);
    FIELD(eng::Handle<eng::Object>, m_TicketContent);
    FIELD(eng::Handle<DungeonTicketWidget>, m_Ticket);
    FIELD(eng::Handle<TimerWidget>, m_RefillTimer);
    FIELD(eng::Handle<GuiButton>, m_EnterButton);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<eng::Object>, m_WaitGroup); // in the button's place
    FIELD(eng::Handle<TextHandler>, m_WaitText);
    FIELD(eng::Handle<TimerWidget>, m_WaitTimer);

    // The one copy of m_Stage in the world; null until the first setup, and kept for later
    // showings.
    eng::Handle<eng::Object> m_OpenStage;

    void Initialize(IContext&) override
    {
        m_EnterButton->SetListener({this, &DungeonScreen::OnEnter});
        m_InfoButton->SetListener({this, &DungeonScreen::OnInfo});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        // The asked event replaces the configured one and stays, so a later showing without such
        // data opens the same dungeon.
        if (const auto* asked = dataDelivery.Get<EventData>())
            m_Event = asked->Event;
        if (!m_OpenStage)
            m_OpenStage = &AddToWorld(*m_Stage);
        return m_OpenStage->get<StageHeroes>()->ShowLeader(Context());
    }
    void OnShow(bool) override
    {
        Follow(Service<IEventeryService>().Changed, {this, &DungeonScreen::Refresh});
        if (DungeonEventBehaviour* dungeon = GetDungeon()) {
            Follow(dungeon->Changed, {this, &DungeonScreen::Refresh});
            // The shaft scrolls only if the dungeon had a new floor to take; otherwise it stands
            // still.
            if (dungeon->TakeNewFloor())
                Shaft().Scroll();
        }
    }

    void OnUpdate(float, bool) override
    {
        const float height = eng::Rectangle::require(object()).size().y;
        // Both bars become shares of the screen's height: at 2000 high, a bottom of 500 and a head
        // of 300 leave the floors between 0.25 and 0.85. The camera must be fitted before the
        // corners are read, as GetCornerOf looks through it.
        Shaft().Fit(m_Bottom->size().y / height, 1 - m_Head->size().y / height);
        for (size_t i = 0; i < m_Corners.size(); ++i) {
            const eng::Vec2 corner = Shaft().GetCornerOf(i);
            // With both anchors on the same point a label sticks to it, and as this runs at each
            // update it rides along while the shaft scrolls.
            m_Corners[i]->setAnchors(corner, corner);
            // The last corner also places the best group, mirrored: x 0.1 becomes 0.9 at the same
            // height.
            if (i + 1 == m_Corners.size()) // on the other side
                m_BestGroup->setAnchors({1 - corner.x, corner.y}, {1 - corner.x, corner.y});
        }
    }

    DungeonShaft& Shaft() const { return *m_OpenStage->get<DungeonShaft>(); }
    // An event of another kind throws std::bad_cast here, so m_Event must name a dungeon.
    const DungeonEventSetting& Setting() const { return dynamic_cast<const DungeonEventSetting&>(*m_Event); }
    DungeonEventBehaviour* GetDungeon() const // none while it's closed
    {
        return Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(m_Event);
    }

    void Refresh()
    {
        const DungeonEventBehaviour* dungeon = GetDungeon();
        m_Name->SetText(Setting().m_EventName.GetTranslation());
        m_EndGroup->setActive(dungeon != nullptr);
        m_Plates->setActive(dungeon != nullptr);
        m_Open->setActive(dungeon != nullptr);
        m_Closed->setActive(dungeon == nullptr);
        ShowSpoils();
        if (dungeon) {
            m_EndTimer->SetEndTime(dungeon->GetEndDateLocal());
            ShowFloors(*dungeon);
            ShowTickets(*dungeon);
        }
        ShowWay(dungeon);
    }

    void ShowFloors(const DungeonEventBehaviour& dungeon)
    {
        const int first = dungeon.GetFirstFloorNumber();
        for (size_t i = 0; i < m_Floors.size(); ++i)
            m_Floors[i]->SetText(std::to_string(first + static_cast<int>(i)));
        const int best = dungeon.GetBestFloorNumber();
        m_BestGroup->object().setActive(best > 0);
        // Shown when the next run starts at a floor no higher than the best; a dungeon that always
        // starts from the first floor needs no explanation.
        m_SentBack->setActive(first <= best && !Setting().m_AlwaysStartFromFirstFloor);
        m_Best->SetText(LocalizedTermId("DUNGEON_BEST").GetTranslationFormatted(best));
        const std::vector<EnemySettingId>& bosses = Setting().m_BossList;
        // First is a number from 1 and GetBoss wants an index from 0, so the boss floor, first +
        // spawn - 1, loses one more: from floor 4 with a spawn of 3 it is floor 6, index 5.
        const EnemySettingId boss = Setting().GetBoss(first + Setting().m_BossSpawnOnFloor - 2);
        Shaft().ShowBoss(static_cast<size_t>(std::ranges::find(bosses, boss) - bosses.begin()));
    }

    /// All that a run may bring.
    void ShowSpoils()
    {
        RewardPreview spoils;
        for (const RollTableSettingId& table :
            {Setting().m_FloorProgressRewardTableId, Setting().m_FloorDefeatedRewardTableId,
                Setting().m_BossKilledRewardTableId, Setting().m_CompletedRewardTableId})
            if (!table.IsEmpty())
                std::ranges::move(
                    Service<RollTableService>().GetRewardPreview(table), std::back_inserter(spoils));
        const auto slots
            = PopulateChildWidgets(*m_SpoilsContent, *m_Spoils, spoils.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i) {
            slots[i]->SetPreview(spoils[i]);
            slots[i]->SetCount(0); // more with each floor
        }
    }

    void ShowTickets(const DungeonEventBehaviour& dungeon)
    {
        const int held = dungeon.GetTicketCount();
        // A player may hold more than a day's tickets: 7 held of 5 give 7 full places, while 2 of
        // 5 give 2 full and 3 spent.
        const int places = std::max(dungeon.GetTicketsADay(), held);
        const auto tickets = PopulateChildWidgets(
            *m_TicketContent, *m_Ticket, static_cast<size_t>(places), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < tickets.size(); ++i)
            tickets[i]->Show(static_cast<int>(i) < held);
        // Without a ticket the wait timer tells the time instead, and with all places full there
        // is nothing to wait for.
        m_RefillTimer->object().setActive(held > 0 && held < places && IsOpenAtReset(dungeon));
        m_RefillTimer->SetEndTime(dungeon.GetResetTimeLocal());
    }

    /// The button, or how long it takes until there is one.
    void ShowWay(const DungeonEventBehaviour* dungeon)
    {
        // Only the ticket decides between button and timer; any other cost is left to the price
        // list.
        const bool hasTicket = dungeon && dungeon->GetTicketCount() >= Setting().Ticket.Count;
        m_EnterButton->object().setActive(hasTicket);
        m_WaitGroup->setActive(!hasTicket);
        if (hasTicket) {
            m_Price->SetPrice(Setting().GetPrice());
            return;
        }
        const bool hasNewTickets = dungeon && IsOpenAtReset(*dungeon);
        m_WaitText->SetText(eng::translate(hasNewTickets ? "DUNGEON_NO_TICKET" : "DUNGEON_CLOSED"));
        // A closed dungeon, or one that ends before its next reset, counts down to the next
        // opening; otherwise the wait is for new tickets.
        m_WaitTimer->SetEndTime(hasNewTickets ? dungeon->GetResetTimeLocal() : GetNextOpening(dungeon));
    }

    /// On its last day it closes before there are new tickets.
    static bool IsOpenAtReset(const DungeonEventBehaviour& dungeon)
    {
        return dungeon.GetResetTimeLocal() < dungeon.GetEndDateLocal();
    }
    eng::DateTime GetNextOpening(const DungeonEventBehaviour* running) const
    {
        const auto& time = Service<ITimeService>();
        // The window is sought on the event's own clock and its start brought back to that of Now:
        // with Now at 15:00 and the event's clock at 12:00, ahead is 3 hours, and a start at 14:00
        // becomes 17:00.
        const eng::TimeSpan ahead = time.Now() - time.GetTime(Setting().TimeType);
        const eng::DateTime from = running ? running->GetEndDateLocal() : time.Now();
        return Setting().GetNextWindow(from - ahead, Context()).Start + ahead;
    }

    void OnEnter()
    {
        const DungeonEventBehaviour* dungeon = GetDungeon();
        // Asked before the payment, so a refused entry costs nothing.
        if (dungeon && !dungeon->CanPlayCondition())
            return Service<IFlyOverManager>().Hint(eng::translate("DUNGEON_NOT_YET"));
        m_Price->Pay({this, &DungeonScreen::Enter});
    }
    // The callback can't wait for the task, so it is detached and runs on by itself.
    void Enter() { eng::detach(Service<IEventeryService>().PlayBehaviour(m_Event)); }
    void OnInfo()
    {
        Service<ISceneryService>().Show(
            Settings<GameScenerySettingCollection>().InfoScreen, {InfoScreenData(Setting().Description)});
    }
};

} // namespace Corvane
