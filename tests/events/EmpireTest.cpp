#include "TestGame.h"
#include "castle/campaign/CastleSetting.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/empire/EmpireEventsService.h"
#include "events/eventery/EventeryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

using enum EmpireEventTag;

struct EmpireGame : TestGame {
    void HasPoints(const std::vector<std::vector<EmpireEventTag>>& points)
    {
        for (const std::vector<EmpireEventTag>& tags : points)
            Settings<EmpireEventsCommonSetting>().PointsOfInterest.emplace_back().Tags = tags;
    }
    EmpireEventSetting& AddPlace(const char* name, std::vector<EmpireEventTag> likes = {})
    {
        auto& place = Add<EmpireEventSetting>(name, Settings<EventeryEventSettingCollection>());
        place.m_PreferredTags = std::move(likes);
        place.m_LocationId = CastleSettingId(m_Location);
        place.m_RaritySettingId = RaritySettingId(m_Rarity);
        return place;
    }
    EmpireEventBehaviour* Begin(const EmpireEventSetting& place, int days = 3)
    {
        const EventeryEventSettingId id(place);
        auto& events = Service<EventeryService>();
        events.StartEvent(id, Service<ITimeService>().GetTime(place.TimeType) + eng::TimeSpan::ofDays(days));
        return events.GetBehaviour<EmpireEventBehaviour>(id);
    }

private:
    CastleSetting& m_Location = Add<CastleSetting>("Somewhere");
    RaritySetting& m_Rarity = Add<RaritySetting>("Ordinary");
};

TEST(Empire, AsksMoreFromStageToStage)
{
    struct Case {
        const char* Why;
        eng::Int2 FirstAndLast;
        std::vector<int> Costs;
    };
    const Case cases[] = {
        {"in even steps", {10, 30}, {10, 15, 20, 25, 30}},
        {"halves go to the even number", {0, 5}, {0, 2, 5}},
        {"a single stage is the first", {7, 9}, {7}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        EmpireEventSetting place;
        place.m_MinMaxEntranceCost = c.FirstAndLast;
        place.m_StageSettings.resize(c.Costs.size());
        for (int stage = 0; stage < place.GetStageCount(); ++stage)
            EXPECT_EQ(place.GetEntranceCost(stage).Count, c.Costs[static_cast<size_t>(stage)]);
        EXPECT_EQ(place.GetEntranceCost(place.GetStageCount()).Count, 0);
    }
}

TEST(Empire, FindsRoomForEachPlaceOnLandThatItLikes)
{
    EmpireGame game;
    game.HasPoints({{Green}, {Clouded, Green}, {Snow}});
    const EmpireEventSetting& meadow = game.AddPlace("Meadow", {Green});
    const EmpireEventSetting& secret = game.AddPlace("Secret", {Green, Clouded});
    const EmpireEventSetting& crater = game.AddPlace("Crater", {Lava});
    const EmpireEventSetting& last = game.AddPlace("Latecomer", {Green});
    EXPECT_EQ(game.Begin(meadow)->GetPointId(), 0);
    EXPECT_EQ(game.Begin(secret)->GetPointId(), 1);
    EXPECT_EQ(game.Begin(crater)->GetPointId(), 2) << "there is nothing else left";
    EXPECT_EQ(game.Begin(last)->GetPointId(), -1);
}

TEST(Empire, KeepsAPointForWhomItIsReserved)
{
    EmpireGame game;
    const EmpireEventSetting& owner = game.AddPlace("Owner", {Snow});
    const EmpireEventSetting& guest = game.AddPlace("Guest", {Green});
    game.HasPoints({{Green}, {Snow}});
    game.Settings<EmpireEventsCommonSetting>().PointsOfInterest[0].ReservedFor
        = EventeryEventSettingId(owner);
    EXPECT_EQ(game.Service<EmpireEventsService>().GetPointId(guest), 1);
    EXPECT_EQ(game.Service<EmpireEventsService>().GetPointId(owner), 0);
    game.UserData<EventeryUserData>().AddCompletedEvent(EventeryEventSettingId(owner));
    EXPECT_EQ(game.Service<EmpireEventsService>().GetPointId(guest), 0) << "nobody comes back there";
}

TEST(Empire, LimitsTheTimeOfWhatComesOnlyOnce)
{
    EmpireGame game;
    game.HasPoints({{Green}, {Green}});
    EmpireEventSetting& once = game.AddPlace("Once");
    once.m_SingleTimeEvent = true;
    const EmpireEventSetting& often = game.AddPlace("Often");
    const auto days = [](const EmpireEventBehaviour& event) {
        return eng::nearestInt((event.GetEndTime() - event.Now()).totalDays());
    };
    EXPECT_EQ(days(*game.Begin(once, 20)), 14);
    EXPECT_EQ(days(*game.Begin(often, 20)), 20);
}

TEST(Empire, EndsWhatComesOnlyOnceWhenTheMapHasTakenLeave)
{
    EmpireGame game;
    game.HasPoints({{Green}, {Green}});
    for (const bool comesOnce : {true, false}) {
        SCOPED_TRACE(comesOnce);
        EmpireEventSetting& place = game.AddPlace(comesOnce ? "Once" : "Often");
        const EventeryEventSettingId id(place);
        place.m_SingleTimeEvent = comesOnce;
        place.m_StageSettings.resize(2);
        EmpireEventBehaviour& event = *game.Begin(place);
        event.Data().m_Progress = 1;
        EXPECT_FALSE(event.TakeLeave());
        event.Data().m_Progress = 2;
        EXPECT_TRUE(event.TakeLeave());
        EXPECT_FALSE(event.TakeLeave()) << "once is enough";
        game.Advance(6);
        EXPECT_EQ(game.Service<EventeryService>().IsRunning(id), !comesOnce);
        EXPECT_EQ(game.Service<EventeryService>().IsCompleted(id), comesOnce);
    }
}

TEST(Empire, GrowsWithThePlayersPowerAsItWasAtTheBegin)
{
    EmpireGame game;
    game.HasPoints({{Green}});
    EmpireEventSetting& place = game.AddPlace("Place");
    place.m_StartingPowerLevel = 100;
    place.m_EndingPowerLevel = 300;
    place.m_StageSettings.resize(5);
    game.Settings<EmpireEventsCommonSetting>().m_DifficultySettings.emplace_back().RaritySettingId
        = place.m_RaritySettingId;
    game.Settings<EmpireEventsCommonSetting>().m_DifficultySettings[0].Multiplier = 0.5f;
    const EmpireEventBehaviour& event = *game.Begin(place);
    event.Data().m_StartingPlayerPower = 150; // 1.25 times as strong
    EXPECT_EQ(event.GetPowerLevels(), (std::vector{125, 188, 250, 312, 375}));
    event.Data().m_StartingPlayerPower = 90; // weaker players meet what was designed
    EXPECT_EQ(event.GetPowerLevels(), (std::vector{100, 150, 200, 250, 300}));
}

} // namespace
} // namespace Corvane
