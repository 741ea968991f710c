#include "designer/Traveller.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleSetting.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(Traveller, LosesInTheEmpireWithoutBeingAskedForASecondChance)
{
    Traveller player(Hand::Still, 1);
    EventeryEventSettingId place;
    place.setText("Eventery/Events/Ember Peak"); // far too hard for a new player
    auto& events = player.Service<EventeryService>();
    events.StartEvent(place, eng::DateTime::max());
    auto& event = *events.GetBehaviour<EmpireEventBehaviour>(place);
    const CastleSettingId& location = event.Setting().m_LocationId;
    const MatchRequest battle{
        .Castle = location, .Stage = location->Stages.front(), .Event = place, .Host = &event};
    EXPECT_FALSE(player.Fight(battle).Win);
}

} // namespace
} // namespace Corvane
