#pragma once

#include "battle/run/StagePlayer.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventeryService.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Somebody who has come far enough for all places of the empire.
struct EmpirePlayer : StagePlayer {
    explicit EmpirePlayer(const Phone& phone = {})
        : StagePlayer(phone)
    {
        Service<ITimeService>().SetServerTimeUtc({2027, 1, 5, 15, 20});
        HasWon(24);
        Wait(4); // events begin
        ComeTo("ActUnlocked");
        Tap("Later");
        ComeTo("Hub");
    }

    static EventeryEventSettingId PlaceNamed(const std::string& name)
    {
        return Named<EventeryEventSettingId>("Eventery/Events/" + name);
    }
    /// Which needs help from now on, if it didn't already.
    EmpireEventBehaviour& Place(const std::string& name) const
    {
        auto& events = Service<EventeryService>();
        events.StartEvent(PlaceNamed(name), Service<ITimeService>().Now() + eng::TimeSpan::ofDays(3));
        return *events.GetBehaviour<EmpireEventBehaviour>(PlaceNamed(name));
    }
    void Open(const std::string& scenery, const std::string& place)
    {
        Service<ISceneryService>().Show(
            Named<ScenerySettingId>("Sceneries/" + scenery), {EventData(PlaceNamed(place))});
        ComeTo(scenery);
    }
};

} // namespace Corvane
