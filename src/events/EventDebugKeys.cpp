#include "abilities/loot/ChestService.h"
#include "device/IDebugService.h"
#include "events/arena/ArenaService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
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
        auto* debug = Services().Get<IDebugService>();
        if (!debug)
            return;
        debug->AddCommand({"event", "starts an event for so many days: event 3 Eventery/Events/Midwinter",
            [this](const std::string& order) { StartEvent(order); }});
        debug->AddCommand({"trophies", "gives trophies as if by an arena battle: trophies 500",
            [this](const std::string& count) { GiveTrophies(std::stoi(count)); }});
        debug->AddCommand({"floor", "leads to that floor of the open dungeon: floor 26",
            [this](const std::string& number) { GoToFloor(std::stoi(number)); }});
    }

    void StartEvent(const std::string& order) const
    {
        size_t end = 0;
        const int days = std::stoi(order, &end);
        EventeryEventSettingId event;
        event.setText(std::string_view(order).substr(std::min(end + 1, order.size())));
        if (!event.IsValid())
            throw eng::Error(eng::ErrorKind::Argument, "there is no such event: " + order);
        const eng::DateTime now = Service<ITimeService>().GetTime(event->TimeType);
        if (!Service<EventeryService>().StartEvent(event, now + eng::TimeSpan::ofDays(days)))
            throw eng::Error(eng::ErrorKind::InvalidState, "it runs already, or isn't enabled");
        Service<EventeryService>().Changed.tell();
    }

    void GiveTrophies(int count) const
    {
        auto& arena = Service<ArenaService>();
        const std::vector<ChestSettingId> chests = Service<LeaguesService>().AddTrophies(count);
        if (!chests.empty())
            arena.AddPromotion(arena.OpenPromotionChests(chests, {"debug", "console"}));
        arena.Changed.tell();
    }

    void GoToFloor(int number) const
    {
        for (const auto& event : Service<EventeryService>().GetActiveEvents())
            if (auto* dungeon = dynamic_cast<DungeonEventBehaviour*>(event.get()))
                return dungeon->GoToFloor(number);
        throw eng::Error(eng::ErrorKind::InvalidState, "no dungeon is open");
    }
};

const RegisterService<EventDebugKeys> Registered;

} // namespace

} // namespace Corvane
