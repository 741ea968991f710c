/*
 * Registers console commands that change the state of live events, so that a situation can be
 * reached without playing up to it. Each command turns its text into arguments and calls one
 * method, which works through the regular services. The methods that change events or trophies
 * directly tell Changed afterwards, so that listeners follow.
 */
#include "abilities/loot/ChestService.h"
#include "device/IDebugService.h"
#include "events/arena/ArenaService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/empire/EmpireEventsService.h"
#include "events/eventery/EventeryEventSetting.h"
#include "events/eventery/EventeryService.h"
#include "events/leagues/LeaguesService.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

/// Console commands that bring live events to where somebody wants to look at them.
class EventDebugKeys final : public IStarteableWithContext, public UsesContext {
    void OnStart(IContext&) override
    {
        // Without a debug service no command is added, and the rest of the class stays idle.
        auto* debug = Services().Get<IDebugService>();
        if (!debug)
            return;
        debug->AddCommand({"event",
            "gives an event so many days from now, or ends it with 0: event 3 Eventery/Events/Midwinter",
            [this](const std::string& order) { SetEvent(order); }});
        // std::stoi throws when the text doesn't begin with a number; this holds for the other
        // counts too.
        debug->AddCommand({"trophies", "gives trophies as if by an arena battle: trophies 500",
            [this](const std::string& count) { GiveTrophies(std::stoi(count)); }});
        debug->AddCommand({"battles", "counts so many arena battles for today's rewards: battles 5",
            [this](const std::string& count) { CountBattles(std::stoi(count)); }});
        debug->AddCommand(
            {"steps", "wins so many stages at each place of the empire that needs help: steps 3",
                [this](const std::string& count) { WinStages(std::stoi(count)); }});
        debug->AddCommand({"floor", "leads to that floor of the open dungeon: floor 26",
            [this](const std::string& number) { GoToFloor(std::stoi(number)); }});
    }

    void SetEvent(const std::string& order) const
    {
        const auto [days, event] = ReadOrder<EventeryEventSettingId>(order);
        auto& events = Service<EventeryService>();
        // The end is reckoned on the event's own kind of time. With 3 it lies three days ahead,
        // with 0 it is the present moment.
        const eng::DateTime end
            = Service<ITimeService>().GetTime(event->TimeType) + eng::TimeSpan::ofDays(days);
        // A running event only gets its end moved; any other has to be started, which can fail.
        if (events.IsRunning(event))
            UserData<EventeryUserData>().Find(event)->SetEndTime(end);
        else if (!events.StartEvent(event, end))
            throw eng::Error(eng::ErrorKind::InvalidState, "it isn't enabled");
        events.Changed.tell();
    }

    void GiveTrophies(int count) const
    {
        auto& arena = Service<ArenaService>();
        const std::vector<ChestSettingId> chests = Service<LeaguesService>().AddTrophies(count);
        // Chests come only when the trophies have earned some; without them there is no promotion
        // to add.
        if (!chests.empty())
            arena.AddPromotion(arena.OpenPromotionChests(chests, {"debug", "console"}));
        arena.Changed.tell();
    }

    void CountBattles(int count) const
    {
        // One by one, so that each battle is counted as a single one would be; zero or less does
        // nothing.
        for (int i = 0; i < count; ++i)
            Service<ArenaService>().CountBattle();
    }

    void WinStages(int count) const
    {
        for (EmpireEventBehaviour* place : Service<EmpireEventsService>().GetActiveEmpireEvents())
            place->WinStages_Debug(count);
        // Told once, after all places have moved on.
        Service<EventeryService>().Changed.tell();
    }

    void GoToFloor(int number) const
    {
        // The first active dungeon takes the order, and any further ones stay as they are.
        for (const auto& event : Service<EventeryService>().GetActiveEvents())
            if (auto* dungeon = dynamic_cast<DungeonEventBehaviour*>(event.get()))
                return dungeon->GoToFloor(number);
        throw eng::Error(eng::ErrorKind::InvalidState, "no dungeon is open");
    }
};

// The class is named nowhere else outside itself; constructing this object at program start brings
// it in.
const RegisterService<EventDebugKeys> Registered;

} // namespace

} // namespace Corvane
