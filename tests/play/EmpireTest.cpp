/*
 * Plays the empire event through its pages: the map of places, a place's page, its ladder, battles
 * and the offer after a wall's fall. EasyEmpirePlayer gives one location the enemies of an easy
 * stage, and its helpers follow an order: Fight from the place's page, then LoseWall or
 * WaitForResult, then LeaveResult. Tests that need real enemies, or just the map, calendar or
 * clock, use EmpirePlayer as it is. Energy, gems and coins are compared before and after, also
 * across restarts.
 */
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "designer/AllRoots.h"
#include "engine/objects/Scene.h"
#include "engine/render/MainLight.h"
#include "engine/ui/Canvases.h"
#include "events/calendar/EventCalendarService.h"
#include "events/empire/EmpireEventPointOfInterest.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/EmpirePlayer.h"

#include <set>

namespace Corvane {
namespace {

struct EasyEmpirePlayer : EmpirePlayer {
    explicit EasyEmpirePlayer(const char* location) { MakeEasy(location); }
    void MakeEasy(const char* location) // in each new game
    {
        // The tests use the same name for a place's event and for its castle. The change reaches
        // the loaded settings only, so it is gone after CloseGame.
        CastleSetting& castle
            = Change(Named<CastleSettingId>(std::string("Gameplay/Castles/Castles/") + location));
        castle.CommonGlobalAttributes.CalculatedAttributes.clear();
        for (const StageSettingId& stage : castle.Stages)
            Change(stage).SpawnPreset = StageNamed("01 Wheat Fields")->SpawnPreset;
        PlayWithoutCards();
    }
    void GiveGems(int count) const { Service<IInventoryController>().ClaimReward({{Gems(), count}}); }
    int CountCoins() const
    {
        return Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Coins"));
    }
    int CountGems() const { return Service<IInventoryController>().GetItemsCountByID(Gems()); }
    void Fight()
    {
        Wait(1); // the last battle may not be quite over
        Tap("Play");
        ComeTo("Battle");
    }
    void WaitForResult()
    {
        // An offer to rebuild isn't an end: it has to be answered before this wait can finish.
        WaitUntil([this] { return Scenery() == "EmpireWin" || Scenery() == "Lose"; }, "the end", 900);
    }
    void LoseWall()
    {
        Wait(5);
        InBattle<WallDefendedBase>().Kill();
        // Waits for whatever follows, because it is EmpireRevive for the first two falls in a
        // battle and Lose for the third.
        WaitUntil([this] { return Scenery() != "Battle"; }, "what comes after the wall's fall");
        Wait(1);
    }

private:
    static ItemSettingsID Gems() { return Named<ItemSettingsID>("Items/Currencies/Gems"); }
};

TEST(PlayEmpire, CanDoWithThePageForAnyGroupOfEvents)
{
    EmpirePlayer player;
    // Sends the group to the common page instead of the map and names a page for Bandit Camp, so
    // that Murkfen shows what happens without one.
    Change(Named<EventeryGroupSettingId>("Eventery/EventGroups/Empire")).GroupSceneryId
        = Named<ScenerySettingId>("Sceneries/EventGroup");
    Change(EmpirePlayer::PlaceNamed("Bandit Camp")).m_EventScenery
        = Named<ScenerySettingId>("Sceneries/EmpireEvent");
    player.Place("Murkfen");
    player.Tap("Events");
    player.ComeTo("Events");
    player.Tap("Empire");
    player.ComeTo("EventGroup");
    player.Tap("Bandit Camp");
    player.ComeTo("EmpireEvent");
    player.PressBack();
    player.ComeTo("EventGroup");
    player.Tap("Murkfen");
    player.ComeTo("EventDetail"); // it has no page either
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayEmpire, LeadsFromTheHubToTheEndOfALadder)
{
    EasyEmpirePlayer player("Bandit Camp");
    const EventeryEventSettingId camp = EmpirePlayer::PlaceNamed("Bandit Camp");
    player.Tap("Events");
    player.ComeTo("Events");
    player.Tap("Empire");
    player.ComeTo("Empire");
    player.Tap("Bandit Camp");
    player.ComeTo("EmpireEvent");
    player.Tap("All stages");
    player.ComeTo("EmpireLadder");
    player.Tap("Close");
    player.ComeTo("EmpireEvent");
    for (int stage = 1; stage <= 5; ++stage) {
        SCOPED_TRACE(stage);
        const int energy = player.Energy();
        player.Fight();
        player.Wait(1);
        // Set in the first battle alone: two presses lead to 2.0x, and the later battles, even
        // those after the restart, have to start with it.
        if (stage == 1)
            for (int press = 0; press < 2; ++press) {
                player.Tap("Speed");
                player.Wait(0.5);
            }
        EXPECT_TRUE(player.Sees("2.0x")) << "as in all events, and as he chose it";
        EXPECT_LT(player.Energy(), energy);
        player.WaitForResult();
        ASSERT_EQ(player.Scenery(), "EmpireWin");
        player.LeaveResult();
        // The last win leads past the place's page to the map, so the checks below don't fit it.
        if (stage == 5)
            break;
        player.ComeTo("EmpireEvent");
        EXPECT_TRUE(player.Sees(eng::format("{0} of 5 won", stage)));
        if (stage == 2) { // tomorrow is another day
            player.CloseGame();
            player.OpenGame();
            player.WaitForFirstScenery();
            player.Wait(4);
            // Before the next battle, or the camp would have its own enemies back.
            player.MakeEasy("Bandit Camp");
            player.Open("Empire", "Bandit Camp");
            player.Tap("Bandit Camp");
            player.ComeTo("EmpireEvent");
        }
    }
    player.ComeTo("Empire");
    EXPECT_TRUE(player.Sees("Bandit Camp")) << "the camp breaks up before the player's eyes";
    player.TakeRewards(); // from the chest that the last fight brought
    player.Wait(6); // four seconds, and the next look at events
    EXPECT_FALSE(player.Sees("Bandit Camp")) << "its people need no help any more";
    EXPECT_TRUE(player.Service<IEventeryService>().IsCompleted(camp));
    EXPECT_TRUE(
        player.Service<IInventoryController>().HasItem(Named<ItemSettingsID>("Items/Player Icons/Warlord")));
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayEmpire, LeavesTheCastleInItsOwnLight)
{
    EasyEmpirePlayer player("Murkfen");
    // Ambient, shadow and sun colour as one tuple, so a single comparison tells whether the battle
    // left anything of its light behind.
    const auto light = [] {
        const eng::Scene& scene = eng::Scenes::current().active();
        const eng::MainLight& sun = *eng::MainLight::running();
        return std::tuple(sun.ambientOr(scene.ambient), sun.shadowColourOr(scene.shadow), sun.colour());
    };
    const auto castle = light();
    player.Place("Murkfen");
    player.Open("Empire", "Murkfen");
    player.Tap("Murkfen");
    player.ComeTo("EmpireEvent");
    player.Fight();
    player.WaitForResult();
    player.LeaveResult();
    // The pages close in reverse order; the light is compared only when the hub is back.
    for (const char* page : {"EmpireEvent", "Empire"}) {
        player.ComeTo(page);
        player.Wait(1);
        player.PressBack();
    }
    player.ComeTo("Hub");
    player.Wait(1);
    EXPECT_EQ(light(), castle);
}

TEST(PlayEmpire, SellsAFallenWallTwoMoreChances)
{
    EasyEmpirePlayer player("Frostgate");
    player.GiveGems(500);
    // Counted after the gift, as the player may own gems already.
    const int gems = player.CountGems();
    player.Open("EmpireEvent", "Frostgate");
    player.Fight();
    // These are totals, not single prices: the first chance costs 20 and the second 50 more, so
    // 500 gems would become 480 and then 430.
    for (const int price : {20, 70}) {
        player.LoseWall();
        ASSERT_EQ(player.Scenery(), "EmpireRevive");
        const int enemies = player.Run().GetEnemiesLeft();
        player.Tap("Rebuild");
        player.ComeTo("Battle");
        EXPECT_EQ(player.CountGems(), gems - price);
        EXPECT_EQ(player.WallHealth(), 1);
        EXPECT_EQ(player.Run().GetEnemiesLeft(), enemies) << "they are the same ones";
    }
    player.LoseWall();
    player.WaitForResult();
    EXPECT_EQ(player.Scenery(), "Lose") << "there is no third one";
    player.LeaveResult();
    player.ComeTo("EmpireEvent");

    player.Wait(2);
    player.Fight();
    // A new battle offers its first chance again. Declining costs nothing, so the gems stay at 70
    // below the start.
    player.LoseWall();
    ASSERT_EQ(player.Scenery(), "EmpireRevive");
    player.Tap("Give up");
    player.WaitForResult();
    EXPECT_EQ(player.Scenery(), "Lose");
    player.LeaveResult();
    player.ComeTo("EmpireEvent");
    EXPECT_EQ(player.CountGems(), gems - 70);
    EXPECT_TRUE(player.Sees("0 of 9 won"));
}

TEST(PlayEmpire, ThrowsEnemiesBackWhenTheWallRisesAgain)
{
    // The easy enemies aren't used here: the camp's own ones have to bring down the wall. Of the
    // 50 gems the first chance takes 20.
    EmpirePlayer player;
    player.PlayWithoutCards();
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Gems"), 50}});
    player.Open("EmpireEvent", "Bandit Camp");
    player.Wait(1);
    player.Tap("Play");
    player.WaitUntil([&] { return player.Scenery() == "EmpireRevive"; }, "the wall's fall: nobody aims", 300);
    // Enemies come towards smaller z, so the least z among the living belongs to the one closest
    // to the wall; FLT_MAX means that nobody is left.
    const auto nearest = [&player] {
        float z = FLT_MAX;
        for (const eng::Handle<EnemyBase>& enemy : player.InBattle<AgentService>().ActiveEnemies())
            if (enemy && !enemy->IsDeadOrInCache())
                z = std::min(z, enemy->object().position().z);
        return z;
    };
    // Measured before the rebuilding, while the enemies still stand where they brought the wall
    // down.
    const float atTheWall = nearest();
    player.Wait(1);
    player.Tap("Rebuild");
    player.ComeTo("Battle");
    player.Wait(1);
    EXPECT_GT(nearest(), atTheWall + 5);
}

TEST(PlayEmpire, PromisesNothingToWhoLeaves)
{
    EasyEmpirePlayer player("Frostgate");
    player.Open("EmpireEvent", "Frostgate");
    player.Fight();
    const int coins = player.CountCoins();
    // Two waves have to be over, so that there is something the page could have promised.
    player.WaitUntil([&] { return player.Run().GetWaveNumber() > 2; }, "the third wave", 300);
    player.Tap("Pause");
    player.ComeTo("ExitGameplay");
    EXPECT_TRUE(player.Sees("Nothing yet"));
    player.Run().LeaveGameplay();
    player.WaitForResult();
    EXPECT_EQ(player.CountCoins(), coins);
}

TEST(PlayEmpire, GivesThePriceBackWhenTheGameEndsBeforeTheBattle)
{
    EasyEmpirePlayer player("Frostgate");
    player.Open("EmpireEvent", "Frostgate");
    const int energy = player.Energy();
    player.Fight();
    // Three seconds into the battle the price of 5 energy is gone, yet closing the game now has to
    // bring it back at the next start.
    player.Wait(3);
    EXPECT_EQ(player.Energy(), energy - 5);
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Wait(4);
    EXPECT_EQ(player.Energy(), energy);
    // A repeated refund would show as more energy after this second restart.
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Wait(4);
    EXPECT_EQ(player.Energy(), energy) << "only once";
}

TEST(PlayEmpire, KeepsThePriceOfAFallenWallThoughTheGameEndsBeforeTheAnswer)
{
    EasyEmpirePlayer player("Frostgate");
    player.Open("EmpireEvent", "Frostgate");
    const int energy = player.Energy();
    player.Fight();
    // The difference to the test above: the wall has fallen, so the battle was fought and its 5
    // energy stay spent, even with the offer unanswered.
    player.LoseWall();
    ASSERT_EQ(player.Scenery(), "EmpireRevive");
    player.CloseGame();
    player.OpenGame();
    player.WaitForFirstScenery();
    player.Wait(4);
    EXPECT_EQ(player.Energy(), energy - 5);
}

TEST(PlayEmpire, SellsEnergyToWhoHasNoneLeft)
{
    EmpirePlayer player;
    const ItemSettingsID energy = player.Context().Settings<ItemSettingsCollection>().EnergyID;
    // Takes exactly what is there, so Play finds nothing to pay with and leads to the energy page
    // instead of the battle.
    player.Service<IInventoryController>().Consume({{energy, player.Energy()}});
    player.Open("EmpireEvent", "Frostgate");
    player.Tap("Play");
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Energy");
    EXPECT_EQ(player.Energy(), 0);
}

TEST(PlayEmpire, StaysOpenInTheCalendarWhenAllPlacesNeedHelp)
{
    EmpirePlayer player;
    for (const char* place : {"Bandit Camp", "Frostgate", "Murkfen", "Dunehold", "Ember Peak"})
        player.Place(place);
    std::set<std::string> open;
    // The list is filtered by lock and by start, so that only events open now are collected.
    for (const EventCalendarInfo& event : player.Service<EventCalendarService>().GetEventsToShow())
        if (event.IsUnlocked && !event.IsUpcoming(player.Service<ITimeService>().Now()))
            open.insert(event.Name);
    EXPECT_TRUE(open.contains("Bandit Camp"));
    EXPECT_TRUE(open.contains("Frostgate"));
}

TEST(PlayEmpire, OpensWithAPlaceThatNeedsHelpInFullView)
{
    EmpirePlayer player;
    // A Wednesday on which Murkfen runs by the calendar, without being started by hand.
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 13, 12});
    player.Wait(4);
    // Shown without naming a place, unlike Open, so the map has to choose its view itself.
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Empire"));
    player.ComeTo("Empire");
    player.Wait(1);
    ASSERT_TRUE(player.Sees("1 place needs help"));
    EXPECT_GT(player.PixelOf("Murkfen").x, 300) << "there is a medal before the name";
}

TEST(PlayEmpire, OpensThePlaceWhoseSignIsTapped)
{
    EmpirePlayer player;
    for (const char* place : {"Bandit Camp", "Frostgate", "Murkfen", "Dunehold", "Ember Peak"})
        player.Place(place);
    player.Open("Empire", "Frostgate");
    player.Wait(1);
    const std::vector<EmpireEventPointOfInterest*> signs = AllOf<EmpireEventPointOfInterest>();
    int boards = 0;
    // Twelve points, four across and three along the height, are tried on each running sign: the
    // topmost element there must not belong to another sign. Hitting nothing, or something outside
    // the signs, is allowed.
    for (const EmpireEventPointOfInterest* sign : signs) {
        if (!sign->isRunning())
            continue;
        ++boards;
        const auto& board = eng::Rectangle::require(*sign->object().child(0));
        const auto corners = board.corners();
        for (const float x : {0.1f, 0.35f, 0.65f, 0.9f})
            for (const float y : {0.1f, 0.5f, 0.9f}) {
                // corners[0] is the origin, corners[3] gives the direction of x and corners[1]
                // that of y; shares from 0.1 to 0.9 keep the points inside the edges.
                const eng::Vec3 point
                    = corners[0] + x * (corners[3] - corners[0]) + y * (corners[1] - corners[0]);
                // Without a camera the board's points are taken as screen points already.
                const eng::Camera* camera = board.canvas()->camera();
                const eng::Graphic* hit
                    = eng::Canvases::current()
                          .topmost(eng::Vec2(camera ? camera->worldToScreen(point) : point))
                          .element;
                for (const EmpireEventPointOfInterest* other : signs)
                    EXPECT_FALSE(hit && other != sign && hit->object().isBelow(other->object()))
                        << "at " << x << ", " << y << " of sign " << boards;
            }
    }
    EXPECT_EQ(boards, 5);
}

TEST(PlayEmpire, LeadsToAPlaceThatNeedsNoHelpAnyMore)
{
    EmpirePlayer player;
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 13, 12});
    player.Wait(4);
    EmpireEventBehaviour& murkfen = player.Place("Murkfen");
    // All stages are won, so the place is finished, yet the map opened for it still has to bring
    // it into view.
    murkfen.Data().m_Progress = murkfen.Setting().GetStageCount();
    player.Open("Empire", "Murkfen");
    player.Wait(1);
    EXPECT_GT(player.PixelOf("Murkfen").x, 300);
}

TEST(PlayEmpire, LeavesAPlaceWhoseTimeIsOver)
{
    EmpirePlayer player;
    // Frostgate runs by the calendar on this Tuesday; by noon on Thursday its time is over.
    player.Open("Empire", "Frostgate");
    player.Wait(1);
    // Seeing the map is enough for this; IsNew is asked only after the place's own page was
    // opened.
    EXPECT_FALSE(player.Place("Frostgate").IsUnseen());
    player.Tap("Frostgate");
    player.ComeTo("EmpireEvent");
    EXPECT_FALSE(player.Place("Frostgate").IsNew());
    player.Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 12});
    // Nothing is tapped: the page of a place whose time is over has to give way to the map by
    // itself.
    player.ComeTo("Empire");
    player.Wait(3); // new events begin one look after others end
    EXPECT_FALSE(player.Sees("Frostgate"));
    EXPECT_TRUE(player.Sees("Dunehold")) << "it began meanwhile";
}

} // namespace
} // namespace Corvane
