/*
 * Finds an event setting by its path, starts that event for a brand-new player and fights with the
 * request that the event's own behaviour makes. The fight has to come back by itself, and as lost.
 */
#include "designer/Traveller.h"
#include "battle/run/MatchMakingService.h"
#include "designer/GameData.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(Traveller, LosesInTheEmpireWithoutBeingAskedForASecondChance)
{
    Traveller player(Hand::Still, 1);
    const auto place
        = Named<EventeryEventSettingId>("Eventery/Events/Ember Peak"); // far too hard for a new player
    auto& events = player.Service<EventeryService>();
    events.StartEvent(place, eng::DateTime::max());
    auto& event = *events.GetBehaviour<EmpireEventBehaviour>(place);
    EXPECT_FALSE(player.Fight(event.GetRequest()).Win);
}

} // namespace
} // namespace Corvane
