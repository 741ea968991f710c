/*
 * Runs the spawner of a small made-up stage for a minute of game time and checks at which second
 * waves and bosses come. Tests set the fields of the fixture first and then call Play once, which
 * builds the stage, connects the callbacks and steps the clock. The callbacks write the current
 * second into statics, from where Play and the tests read it.
 */
#include "battle/run/spawning/EnemySpawnService.h"

#include "battle/BattleFixture.h"
#include "castle/campaign/StageSetting.h"

namespace Corvane {
namespace {

// The callbacks are plain functions and can't hold a fixture, so clock and results are shared
// here. Play empties only the wave times; the boss times keep their values from one test to the
// next.
std::vector<float> s_WaveTimes;
float s_Time = 0;

void OnWave(int)
{
    s_WaveTimes.push_back(s_Time);
}

float s_BossWarning = 0, s_BossComes = 0;

void OnBossAnnounced()
{
    s_BossWarning = s_Time;
}

void OnEnemy(const EnemySettingId& enemy)
{
    if (enemy->Class == EnemyClass::Boss)
        s_BossComes = s_Time;
}

/// Three waves of one grunt each; all of them are gone at these seconds.
struct WaveTimes : BattleFixture {
    std::vector<float> Play(const std::vector<float>& fieldIsCleared)
    {
        SpawnSetting& preset = Game.Add<SpawnSetting>("Preset");
        // Each time counts from the wave before: 5, then 5 + 20 = 25, then 45.
        for (const float spawnTime : {5.f, 20.f, 20.f}) {
            EnemyWaveSetup& wave = preset.Waves.emplace_back();
            wave.SpawnTime = spawnTime;
            EnemyWaveBlockParallel& block = wave.Blocks.emplace_back();
            block.AreaMatrix = {1, 1};
            block.Enemies.emplace_back().Type = AddEnemy("Grunt");
        }
        StageSetting& stage = Game.Add<StageSetting>("Stage");
        stage.SpawnPreset = preset;

        Service<AgentService>();
        auto& spawner = eng::create("Spawner").add<EnemySpawnService>();
        spawner.Initialize(Scene);
        spawner.WaveSpawned.add({&OnWave});
        spawner.BossAnnounced.add({&OnBossAnnounced});
        spawner.EnemySpawned.add({&OnEnemy});
        // The stage is prepared before extra enemies are added to it, and both are done before the
        // gameplay starts.
        Game.Run(spawner.PrepareGameplay(stage, Warning));
        for (const ExtraSpawn& extra : Extras)
            Game.Run(spawner.AddEnemyToExtraSpawn(extra));
        spawner.StartGameplay();
        s_WaveTimes.clear();
        for (int step = 1; step <= 240; ++step) {
            // Quarters are exact as floats, so the comparisons with == and count below do hit. 240
            // steps make 60 seconds.
            s_Time = static_cast<float>(step) * 0.25f;
            if (s_Time == PauseAt)
                spawner.SetTimerPauseForSeconds(3);
            // Done before the update, so a field cleared at 8 brings the next wave at 8 and not a
            // step later.
            if (std::ranges::count(fieldIsCleared, s_Time))
                Agents().ResetEnemiesOnly();
            spawner.OnUpdate(0.25f);
        }
        EXPECT_FALSE(spawner.MoreIsComing());
        EXPECT_EQ(spawner.GetEnemiesToCome(), 0);
        return s_WaveTimes;
    }

    std::vector<ExtraSpawn> Extras;
    float PauseAt = -1;
    BossWarning Warning = BossWarning::Given;
};

using Times = std::vector<float>;

TEST_F(WaveTimes, CountFromTheWaveBefore)
{
    EXPECT_EQ(Play({}), (Times{5, 25, 45}));
}

TEST_F(WaveTimes, ComeEarlyOnAnEmptyField)
{
    // Clearing at 3 changes nothing, since the first wave comes at 5. Clearing at 8 calls the
    // second one at once, and the third counts from there: 8 + 20 = 28.
    EXPECT_EQ(Play({3, 8}), (Times{5, 8, 28})) << "but not before anybody has come";
}

TEST_F(WaveTimes, ShiftByAPause)
{
    PauseAt = 10;
    // The three seconds of the pause move the second wave from 25 to 28, and the third with it.
    EXPECT_EQ(Play({}), (Times{5, 28, 48}));
}

TEST_F(WaveTimes, LeaveRoomForExtraEnemies)
{
    // The last two numbers are the seconds after a wave and its index from 0. In the second wave,
    // at 25, the early one comes at 26 and is cleared at 27, while the late one comes at 29 and
    // stays.
    Extras = {{AddEnemy("Late"), {2, 0}, 4, 1}, {AddEnemy("Early"), {-2, 0}, 1, 1}};
    EXPECT_EQ(Play({27}), (Times{5, 25, 27})) << "the field may be empty though one is still to come";
    EXPECT_EQ(Agents().ActiveEnemies().size(), 2u) << "the last wave's, and the one who came late";
}

TEST_F(WaveTimes, WarnBeforeAnExtraBoss)
{
    BaseEnemySetting& boss = AddEnemy("Boss");
    boss.Class = EnemyClass::Boss;
    boss.SpawnDelay = 4;
    Extras = {{boss, {0, 0}, 1, 2}};
    Play({});
    // The third wave comes at 45 and the extra spawn a second later. That is when the warning is
    // given, and the boss follows after his delay of 4 seconds.
    EXPECT_EQ(s_BossWarning, 46);
    EXPECT_EQ(s_BossComes, 50);
}

TEST_F(WaveTimes, LoseNoneForABossAgainstTheClock)
{
    BaseEnemySetting& boss = AddEnemy("Boss");
    boss.Class = EnemyClass::Boss;
    boss.SpawnDelay = 4;
    Extras = {{boss, {0, 0}, 1, 2}};
    Warning = BossWarning::None;
    // Play doesn't reset this, and a warning from an earlier test would look like one from here.
    s_BossWarning = 0;
    Play({});
    EXPECT_EQ(s_BossWarning, 0);
    // Without a warning the delay is dropped, too: 45 + 1.
    EXPECT_EQ(s_BossComes, 46);
}

} // namespace
} // namespace Corvane
