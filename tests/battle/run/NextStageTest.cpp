/*
 * Plays a run of two stages without leaving the battle and checks what the wall and its weapon
 * carry over. Journey is the host of the run: it hands most questions on to the campaign's host,
 * but decides itself which stage follows, which boss joins and when the run is over. Begin
 * shortens both stages and starts the run, a test does its damage, and ComeToTheNextStage waits
 * for the change.
 */
#include "battle/agents/AgentService.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/agents/wall/WallWeapon.h"
#include "battle/run/GameService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/StagePlayer.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "castle/wall/WallSkinService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {
namespace {

/// A run of the campaign that goes on: from the fields into the forest, where a boss joins the enemies.
struct Journey final : IRunHost {
    // Keeps a reference to a service of the player, so the player has to outlive the journey.
    explicit Journey(const StagePlayer& player)
        : Campaign(player.Service<IRunHost>())
    {
    }
    void Prepare(MatchData& match) override { Campaign.Prepare(match); }
    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override
    {
        return Campaign.GetEnemyAttributes(match);
    }
    RollSession GetCards(const MatchData&) const override { return {}; }
    std::vector<ExtraSpawn> GetExtraEnemies(const MatchData&) const override
    {
        // Won goes up in GoOn, so the first stage has no extra enemy and the second has the
        // Warlord, one second into its first wave.
        if (Won == 0)
            return {};
        return {{Named<EnemySettingId>("Enemies setting/Classes/Warlord"), {0, 0}, 1, 0}};
    }
    bool GoOn(MatchData& match) override
    {
        // Called when a stage is won. The first time ++Won gives 1 and the run goes on in Next;
        // the second time it gives 2 and the run ends.
        match.StageId = Next;
        // The wall falls at the very moment the stage is already won, which can't be timed from
        // outside.
        if (FallsWithTheLast)
            FallsWithTheLast->Kill();
        return ++Won < 2;
    }
    SceneryData Finish(const MatchData& match) override
    {
        // Counted because a run may be finished once only, and not at the change of stages.
        ++Finished;
        return Campaign.Finish(match);
    }
    std::string GetTitle(const MatchData& match) const override { return Campaign.GetTitle(match); }
    std::string GetPlace(const MatchData& match) const override { return Campaign.GetPlace(match); }
    RewardPreview GetLoot(const MatchData& match, float completion) const override
    {
        return Campaign.GetLoot(match, completion);
    }
    RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) override
    {
        return Campaign.ClaimDoubled(match, reward);
    }

    IRunHost& Campaign;
    const StageSettingId Next = StageNamed("11 Forest Gate");
    int Won = 0, Finished = 0;
    WallDefendedBase* FallsWithTheLast = nullptr; // enemy
};

/// Both stages are a single small wave.
eng::Task<MatchStart> Begin(StagePlayer& player, Journey& journey)
{
    // Both presets get the same single wave, so that the first stage is soon won and the change
    // comes quickly.
    for (const StageSettingId& stage : {player.Stage, journey.Next}) {
        auto& waves = Change(stage->SpawnPreset).Waves;
        waves = {StageNamed("01 Wheat Fields")->SpawnPreset->Waves.front()};
    }
    const CastleSettingId castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    // The task lasts for the whole run. It is returned while the first stage is being played, and
    // its host has to live until the run ends or the game is closed.
    const eng::Task<MatchStart> run = player.Service<MatchMakingService>().PlayInstant(
        {.Castle = castle, .Stage = player.Stage, .Host = &journey});
    player.ComeTo("Battle");
    return run;
}

/// Its field is there, too: the run stands until then.
void ComeToTheNextStage(StagePlayer& player)
{
    player.WaitUntil(
        [&] {
            // Only the second stage has a boss, so a boss wave tells that it has been prepared.
            // GameRunning then waits for the end of the pause in between.
            return player.InBattle<EnemySpawnService>().GetBossWave() > 0
                && player.Service<GameService>().GameRunning();
        },
        "the next stage", 120);
}

TEST(NextStage, ComesToTheSameWallWhichGoesOnBreaking)
{
    StagePlayer player;
    player.PlayWithoutCards();
    Journey journey(player);
    const eng::Task<MatchStart> run = Begin(player, journey);
    player.HurtWall(0.3);
    const WeaponUnit* weapon = player.Weapon();
    ComeToTheNextStage(player);
    player.Wait(1);

    // The same pointer: the wall was kept and not built anew. Its health of 0.7 has come along,
    // too.
    EXPECT_EQ(player.Weapon(), weapon);
    EXPECT_NEAR(player.WallHealth(), 0.7f, 0.01f);
    auto& wall = player.InBattle<WallDefendedBase>();
    EXPECT_EQ(wall.GetBrokenStages(), 1);
    // Brings the wall from 0.7 to 0.45 and breaks it a second time, so the damage goes on from the
    // first stage.
    player.HurtWall(0.25);
    player.Wait(1);
    EXPECT_EQ(wall.GetBrokenStages(), 2);
    EXPECT_EQ(journey.Finished, 0);

    player.WaitUntil([&] { return !player.InBattle<AgentService>().ActiveEnemies().empty(); }, "enemies");
    player.InBattle<WallDefendedBase>().Kill();
    player.WaitUntil([&] { return player.Scenery() == "Lose"; }, "the end of the run", 120);
    player.LeaveResult();
    // The run's task ends only after the result has been left, and Finish has then been called
    // once for both stages together.
    EXPECT_EQ(player.WaitFor(run), MatchStart::Played);
    EXPECT_EQ(journey.Finished, 1);
    player.BackAtTheHub();
    EXPECT_EQ(player.Errors, "");
}

TEST(NextStage, MayHaveAnotherWallAsBrokenAndAsWellArmed)
{
    StagePlayer player;
    player.PlayWithoutCards();
    auto& walls = player.Service<WallSkinService>();
    // Each price is handed out as a reward first, so that the upgrade can be paid. At level 4 the
    // wall has the weapon that the test needs.
    while (walls.GetWallLevel() < 4) {
        player.Service<IInventoryController>().ClaimReward(walls.GetLevelPrice());
        ASSERT_TRUE(walls.UpgradeWall());
    }
    Journey journey(player);
    StageSetting& next = Change(journey.Next);
    // The next stage brings a wall of its own, which has to be set before the run starts.
    next.OverrideWall = true;
    next.WallAsset = eng::AssetAddress("templates/castle/WallFrost");
    const eng::Task<MatchStart> run = Begin(player, journey);
    auto& wall = player.InBattle<WallDefendedBase>();
    const WallWeapon* mortar = wall.GetWeapon();
    ASSERT_TRUE(mortar);
    player.HurtWall(0.3);
    ComeToTheNextStage(player);
    player.Wait(1);
    // The asset is another one, but the weapon and the broken stage are still those of the wall
    // from before.
    EXPECT_EQ(wall.GetWeapon(), mortar);
    EXPECT_EQ(wall.GetBrokenStages(), 1);
    // The journey is destroyed before the player, so a game that still ran would be left with a
    // dead host.
    player.CloseGame(); // while the journey is still there
}

TEST(NextStage, IsNotLostByAWallThatFellWithTheLastEnemy)
{
    StagePlayer player;
    player.PlayWithoutCards();
    Journey journey(player);
    const eng::Task<MatchStart> run = Begin(player, journey);
    // Set after Begin, because the wall exists only once the battle is there, and before the stage
    // is won, when GoOn reads it.
    journey.FallsWithTheLast = &player.InBattle<WallDefendedBase>();
    ComeToTheNextStage(player);
    player.Wait(1);
    EXPECT_EQ(player.Scenery(), "Battle");
    // The fall doesn't count: the battle goes on, and the wall is whole again.
    EXPECT_EQ(player.WallHealth(), 1);
    player.CloseGame();
}

} // namespace
} // namespace Corvane
