#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "engine/data/Json.h"
#include "play/Player.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

#include <filesystem>
#include <fstream>
#include <set>

namespace Corvane {
namespace {

/// The game's own data with a campaign of two acts, and one to come: the second one opens with its first
/// stage, the third.
class TwoActs {
public:
    TwoActs()
    {
        std::filesystem::copy("data", Path(), std::filesystem::copy_options::recursive);
        Write("Story Acts", R"({
            "$type": "StoryActSettingCollection", "ID": "_Bi2Sx3w2W3KNHOlDM4eLQ",
            "K": [{ "N": "Sunlit Fields" }, { "N": "Old Woods" }, { "N": "Far Coast" }],
            "m_StoryActBookScenery": "Sceneries/ActStory", "m_ActUnlockedScenery": "Sceneries/ActUnlocked" })");
        Write("Hard Acts", R"({
            "$type": "StoryActSettingCollection", "ID": "TWP9_qh8IN5bD_B-Bhps0w", "Difficulty": "Epic",
            "K": [{ "N": "Sunlit Fields" }] })");
        Write("Story Acts/Sunlit Fields", R"({
            "$type": "StoryActSetting", "ID": "mUM9iT2D1wmcK7Lji_iK1A", "ActNumber": 1,
            "MapTemplate": "templates/map/Fields", "EnemyFlagTemplate": "templates/map/EnemyFlag",
            "StoryActNumber": "ACT_NUMBER", "StoryActName": "ACT_FIELDS", "StoryActStars": "ACT_STARS",
            "StoryActStages": "ACT_STAGES",
            "Stages": ["Gameplay/Castles/Stages/01 Wheat Fields", "Gameplay/Castles/Stages/02 Old Mill"] })");
        Write("Story Acts/Old Woods", R"({
            "$type": "StoryActSetting", "ID": "AAAAAAAAAAAAAAAAAAAAAQ", "ActNumber": 2,
            "MapTemplate": "templates/map/Fields", "EnemyFlagTemplate": "templates/map/EnemyFlag",
            "UnlockCondition": { "$type": "ConditionStageUnlocked",
                "m_StageSettingId": "Gameplay/Castles/Stages/03 Sunflower Road" },
            "ConditionText": "ACT_HARD_LOCKED", "HasStarsCondition": false,
            "StoryActNumber": "ACT_NUMBER", "StoryActName": "STAGE_5", "StoryActStars": "ACT_STARS",
            "StoryActStages": "ACT_STAGES",
            "Stages": ["Gameplay/Castles/Stages/03 Sunflower Road",
                "Gameplay/Castles/Stages/04 Haystack Hill"] })");
        Write("Story Acts/Far Coast", R"({
            "$type": "StoryActSetting", "ID": "AAAAAAAAAAAAAAAAAAAAAw", "ActNumber": 3, "IsComingSoon": true,
            "MapTemplate": "templates/map/Fields", "StoryActNumber": "ACT_NUMBER", "StoryActName": "STAGE_6" })");
        KeepAllStages();
    }
    std::string Path() const { return m_Folder.Path() + "/data"; }

private:
    void Write(const std::string& name, const char* text) const
    {
        std::ofstream(Path() + "/settings/Gameplay/Castles/" + name + ".json") << text;
    }
    /// The rest of the game names those that are in no act now.
    void KeepAllStages() const
    {
        std::set<std::string> stages;
        for (const auto& file : std::filesystem::directory_iterator("data/settings/Gameplay/Castles/Stages"))
            if (const std::string name = file.path().stem().string(); std::isdigit(name[0]))
                stages.insert("Gameplay/Castles/Stages/" + name);
        std::ifstream file("data/settings/Gameplay/Castles/Castles/Main.json");
        eng::Json castle = eng::Json::parse(std::string(std::istreambuf_iterator<char>(file), {}));
        castle.remove("Acts");
        for (const std::string& stage : stages)
            castle["Stages"].add(stage);
        Write("Castles/Main", castle.toText().c_str());
    }
    TemporaryFolder m_Folder;
};

struct ActsTest : testing::Test {
    const TwoActs Data;
    Player Someone{Player::Phone{.Assets = Data.Path()}};

    void Win(int stage)
    {
        auto& castle = Someone.Service<CastleService>();
        const StageSettingId& id = castle.GetMainCastleId()->Stages[static_cast<size_t>(stage - 1)];
        castle.UpdateStageData(id, 1, 60, StageDifficulty::Common);
    }
    void ComeBackToTheHub()
    {
        Someone.Tap("Options");
        Someone.ComeTo("Options");
        Someone.Tap("Close");
    }
    void UnlockTheSecondAct()
    {
        Someone.ComeTo("Hub");
        EXPECT_TRUE(Someone.Sees("Stage 1"));
        Win(1);
        Win(2);
        ComeBackToTheHub();
        Someone.ComeTo("ActUnlocked");
        EXPECT_TRUE(Someone.Sees("Scarecrow Row")) << "the name of the second act";
        Someone.Tap("Go there");
        Someone.ComeTo("Hub");
    }
};

TEST_F(ActsTest, OpenWithNewsAndFoldOnTheMap)
{
    UnlockTheSecondAct();
    EXPECT_TRUE(Someone.Sees("Scarecrow Row"));
    EXPECT_FALSE(Someone.Sees("Battle"));
    Someone.Tap("Open act");
    Someone.Wait(0.5);
    EXPECT_TRUE(Someone.Sees("Stage 3"));
    EXPECT_TRUE(Someone.Sees("Battle"));

    Someone.Tap("Map");
    Someone.ComeTo("Map");
    EXPECT_TRUE(Someone.Sees("3"));
    EXPECT_TRUE(Someone.Sees("Act 1")) << "it is folded";
    Someone.Tap("Fold");
    Someone.Wait(0.5);
    EXPECT_FALSE(Someone.Sees("3"));
    Someone.Tap("Open act");
    Someone.Wait(0.5);
    EXPECT_TRUE(Someone.Sees("3"));
    Someone.CloseGame();
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(ActsTest, FollowFlicksOneByOne)
{
    UnlockTheSecondAct();
    Someone.Tap("Map");
    Someone.ComeTo("Map");
    EXPECT_TRUE(Someone.Sees("Other acts: drag up or down"));
    EXPECT_TRUE(Someone.Sees("Scarecrow Row"));
    Someone.Drag({540, 900}, {540, 1100}, 0.1);
    Someone.Wait(1);
    EXPECT_TRUE(Someone.Sees("Sunlit Fields"));
    Someone.Drag({540, 1300}, {540, 600}, 0.2);
    Someone.Wait(1);
    EXPECT_TRUE(Someone.Sees("Scarecrow Row")) << "a third one lies behind it";
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(ActsTest, TellWhatComesWhenAllOfThemAreWon)
{
    UnlockTheSecondAct();
    EXPECT_FALSE(Someone.Sees("All stages won!"));
    Win(3);
    Win(4);
    ComeBackToTheHub();
    Someone.WaitUntil([this] { return Someone.Sees("All stages won!"); }, "the end", 10);
    const auto& acts = Someone.Service<StoryActs>();
    const StoryActSettingId announced = acts.GetActs(StageDifficulty::Common).back();
    ASSERT_TRUE(announced->IsComingSoon);
    EXPECT_FALSE(acts.IsStoryActUnlocked(announced));
    EXPECT_FALSE(acts.CanCollectActReward(announced)) << "it has no stars to miss";
    Someone.Wait(2);
    Someone.Tap("Map");
    Someone.ComeTo("Map");
    acts.OpenStoryActBook(announced);
    Someone.ComeTo("ActStory");
    EXPECT_TRUE(Someone.Sees("Act 3"));
    Someone.CloseGame();
    EXPECT_EQ(Someone.Errors, "");
}

TEST_F(ActsTest, GiveTheirChestsWhileTheyAreFolded)
{
    UnlockTheSecondAct();
    Someone.Drag({80, 271}, {380, 271});
    Someone.Wait(1);
    EXPECT_TRUE(Someone.Sees("Sunlit Fields"));
    for (const bool isLast : {false, true}) {
        Someone.Tap("First chests");
        Someone.TakeRewards();
        Someone.ComeTo("Hub");
        EXPECT_EQ(Someone.Sees("First chests"), !isLast);
    }
    EXPECT_TRUE(Someone.Sees("Second chests"));
    Someone.CloseGame();
    EXPECT_EQ(Someone.Errors, "");
}

/// As live settings may do by mistake.
void MakeAllNormal(SettingObject& settings)
{
    if (auto* acts = dynamic_cast<StoryActSettingCollection*>(&settings))
        acts->Difficulty = StageDifficulty::Common;
}

TEST(Acts, LeaveTheMapOpenWhenNoneIsHard)
{
    const auto mistake = SettingsManager::BeforeInitialize().subscribe(&MakeAllNormal);
    Player player;
    player.HasWon(3);
    auto& castle = player.Service<CastleService>();
    const StageSetting& first = *castle.GetMainCastleId()->Stages.front();
    castle.UpdateStageData(first.EpicDifficultyRule.OpensAfter, 1, 60, StageDifficulty::Common);
    player.Tap("Map");
    player.ComeTo("Map");
    player.Tap("Hard");
    player.Wait(1);
    player.Tap("Normal");
    player.Wait(1);
    player.Tap("Battle");
    player.ComeTo("Battle");
}

} // namespace
} // namespace Corvane
