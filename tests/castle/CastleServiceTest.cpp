#include "CampaignFixture.h"

#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/CampaignNews.h"
#include "engine/data/DescribedJson.h"
#include "userdata/IUser.h"

namespace Corvane {
namespace {

constexpr auto Common = StageDifficulty::Common, Epic = StageDifficulty::Epic;

struct CastleServiceTest : CampaignFixture {
    std::string Heard;
    void OnFinish(const StageSettingId& stage, bool allStars, float)
    {
        Heard += stage->GetName() + (allStars ? " ***;" : ";");
    }
    void OnUnlocked(const StageSettingId&, const StageSettingId& next)
    {
        Heard += "opens " + next->GetName();
    }
    void Listen()
    {
        Messages::Subscribe(CampaignMessages::FINISH_STAGE, {this, &CastleServiceTest::OnFinish});
        Messages::Subscribe(CampaignMessages::NEW_STAGE_UNLOCKED, {this, &CastleServiceTest::OnUnlocked});
    }
};

TEST_F(CastleServiceTest, TurnsRunsIntoStarsAndOpenStages)
{
    struct Case {
        const char* Why;
        int Stage;
        float Health;
        StageDifficulty Difficulty;
        const char *Heard, *Open, *OpenHard;
        int Stars; // afterwards, at that difficulty
        bool HasNewStars;
    };
    const Case cases[] = {
        {"a defeat", 1, 0, Common, "", "1---", "----", 0, false},
        {"below half of the health", 1, 0.499f, Common, "Stage 1;opens Stage 2", "11--", "1---", 1, true},
        {"half of it", 1, 0.5f, Common, "Stage 1;", "11--", "1---", 2, true},
        {"worse than before", 1, 0.1f, Common, "Stage 1;", "11--", "1---", 2, false},
        {"a whole wall", 1, 1, Common, "Stage 1 ***;", "11--", "1---", 3, true},
        {"hard, before the next was won", 1, 0.2f, Epic, "Stage 1;", "11--", "1---", 4, true},
        {"the rule opens the next", 2, 0.2f, Common, "Stage 2;opens Stage 3", "111-", "11--", 1, true},
        {"hard, with the next still unplayed", 2, 1, Epic, "Stage 2 ***;", "111-", "11--", 4, true},
        {"the last but one", 3, 0.2f, Common, "Stage 3;opens Stage 4", "1111", "111-", 1, true},
        {"the last opens nothing", 4, 0.2f, Common, "Stage 4;", "1111", "111-", 1, true},
        {"a hard victory is remembered", 3, 0.2f, Epic, "Stage 3;", "1111", "1111", 4, true},
    };
    Castle();
    Listen();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        Heard.clear();
        Play(c.Stage, c.Health, c.Difficulty);
        EXPECT_EQ(Heard, c.Heard);
        EXPECT_EQ(Open(Common), c.Open);
        EXPECT_EQ(Open(Epic), c.OpenHard);
        EXPECT_EQ(Castle().GetNumberOfStars(Stage(c.Stage), c.Difficulty), c.Stars);
        EXPECT_EQ(Game.Service<CampaignNews>().HasChests(), c.HasNewStars);
    }
}

TEST_F(CastleServiceTest, KnowsHowFarThePlayerIs)
{
    EXPECT_EQ(Castle().GetLastStageName(), "");
    EXPECT_EQ(Castle().GetMainCastleProgressionLevel(), 1);
    for (const int stage : {1, 2, 4})
        Play(stage, 1);
    EXPECT_EQ(Castle().GetLastFullClearedStage(Main), Stage(2)) << "the third is missing";
    EXPECT_EQ(Castle().GetLastStageName(), "Stage 4");
    EXPECT_EQ(Castle().GetPreviousStage(Stage(1)), StageSettingId());
    EXPECT_EQ(Castle().GetNextStage(Stage(4)), StageSettingId());
}

TEST_F(CastleServiceTest, CountsProgressAtTheNormalDifficulty)
{
    for (const int stage : {1, 2, 3})
        Play(stage, 1);
    Castle().SetDifficulty(Epic);
    EXPECT_EQ(Castle().GetMainCastleProgressionLevel(), 4) << "else the map's switch would empty all chests";
}

TEST_F(CastleServiceTest, KeepsTheLongestRun)
{
    const auto duration = [this](float seconds) {
        Castle().UpdateStageData(Stage(1), 0, seconds, Common);
        return Game.UserData<StageDataV2>().GetStage(Stage(1)).Progress.LongestRun;
    };
    EXPECT_EQ(duration(30.5f), 30) << "halves go to the even number";
    EXPECT_EQ(duration(31.5f), 32);
    EXPECT_EQ(duration(29), 32);
}

TEST_F(CastleServiceTest, OpensStagesThatCameWithAnUpdate)
{
    StageDataV2& data = Game.UserData<StageDataV2>();
    Castle();
    Play(1, 1);
    Play(2, 1);
    StageSetting& added = Game.Add<StageSetting>("Added");
    Main.Stages.insert(Main.Stages.begin() + 2, added);
    data.LoadData({Main});
    EXPECT_EQ(Open(Common), "1111-") << "the player had won the stage before it, and stage 3 was open";
    EXPECT_EQ(Castle().GetNextStage(Stage(2)), StageSettingId(added));
    EXPECT_EQ(Castle().GetStageNumber(Stage(3)), 4);
}

TEST_F(CastleServiceTest, TakesStagesBackFromCastlesOfNewerVersions)
{
    Castle();
    Play(1, 1);
    Play(2, 0.6f);
    StageDataV2& data = Game.UserData<StageDataV2>();
    eng::Json saved = eng::toJson(data);
    saved["Castles"].items()[0]["CastleSettingId"] = eng::Guid::random().toShortText();
    eng::fromJson(saved, data);
    for (int start = 1; start <= 2; ++start) {
        data.LoadData({Main});
        EXPECT_EQ(Open(Common), "111-");
        EXPECT_EQ(Castle().GetNumberOfStars(Stage(2), Common), 2);
        EXPECT_EQ(Castle().GetNextStage(Stage(2)), StageSettingId(Stage(3)));
    }
    EXPECT_EQ(
        eng::toJson(data)["Castles"].at(0)["CastleSettingId"], saved["Castles"].at(0)["CastleSettingId"])
        << "the newer version will look for it";
}

TEST_F(CastleServiceTest, ForgetsCastlesThatAreNotSaved)
{
    CastleSetting& arena = Game.Add<CastleSetting>("Arena", Castles);
    arena.SaveProgress = false;
    arena.Stages = {Game.Add<StageSetting>("Pit")};
    Castle().UpdateStageData(arena.Stages[0], 1, 60, Common);
    EXPECT_TRUE(Castle().IsStageCompleted(arena.Stages[0], Common));
    StageDataV2& data = Game.UserData<StageDataV2>();
    data.LoadData({Main, arena});
    EXPECT_FALSE(Castle().IsStageCompleted(arena.Stages[0], Common));
}

TEST_F(CastleServiceTest, TakesOverOldSaves)
{
    StageData old;
    CastleInfo& castle = old.Castles.emplace_back();
    castle.CastleSettingId = Main;
    castle.Progress.IsUnlocked = 1;
    for (int i = 1; i <= 2; ++i) {
        StageInfo& stage = castle.Stages.emplace_back();
        stage.StageSettingId = Stage(i);
        stage.Progress = {1, 70 + i};
        stage.NumberOfStars = i * 2;
        stage.StageRewardStates = {2, 1, 0, 2};
    }
    StageDataV2& data = Game.UserData<StageDataV2>();
    data.MigrateData(old);
    EXPECT_TRUE(data.WasStageClearedOnFirstStar(Stage(2))) << "before the campaign starts";

    EXPECT_EQ(Open(Common), "111-");
    const StageInfoV2 &first = data.GetStage(Stage(1)), &second = data.GetStage(Stage(2));
    EXPECT_EQ(first.Stars(), StageStars::Star1 | StageStars::Star2);
    EXPECT_EQ(second.Stars(), StageStars::AllStars);
    EXPECT_EQ(second.Progress.LongestRun, 72);
    EXPECT_EQ(first.GetChestState(StageClearRewardType::First), StageClearRewardState::Collected);
    EXPECT_EQ(first.GetChestState(StageClearRewardType::Second), StageClearRewardState::Unlocked);
    EXPECT_EQ(first.GetChestState(StageClearRewardType::Fourth), StageClearRewardState::Locked)
        << "opened, they say, but its star is missing";
}

TEST_F(CastleServiceTest, TellsTutorialsEachStepOnce)
{
    CastleService& castle = Castle();
    EXPECT_FALSE(castle.WasStagePlayed(Stage(1)));
    castle.SetStagePlayed(Stage(1));
    EXPECT_TRUE(castle.WasStagePlayed(Stage(1)));
    EXPECT_TRUE(castle.DidPassedWave(Stage(1), 1));
    EXPECT_FALSE(castle.DidPassedWave(Stage(1), 2));
    castle.IncreasedPassedWave(Stage(1));
    EXPECT_TRUE(castle.DidPassedWave(Stage(1), 2));
    castle.SetStageFinished(Stage(1));
    EXPECT_TRUE(castle.WasStageFinished(Stage(1)));
}

TEST_F(CastleServiceTest, TheHardStagesOpenAfterTheStageThatTheFirstNames)
{
    Stages[0]->EpicDifficultyRule.OpensAfter = Stage(2);
    Play(1, 1);
    EXPECT_EQ(Open(Epic), "----");
    Play(2, 1);
    EXPECT_EQ(Open(Epic), "1---");
}

TEST_F(CastleServiceTest, OnlyTheMainCastleIsEverHard)
{
    CastleSetting& arena = Game.Add<CastleSetting>("Arena", Castles);
    Castle().SetDifficulty(Epic);
    EXPECT_EQ(Castle().GetSelectedDifficulty(Main), Epic);
    EXPECT_EQ(Castle().GetSelectedDifficulty(arena), Common);
}

} // namespace
} // namespace Corvane
