/*
 * Checks how acts group the stages of the campaign: when they open, how the map lists them folded
 * or unfolded, and where a player starts with saved progress. Normal and hard acts share the same
 * four stages but count their own stars. Some tests play stages through the fixture, while others
 * write saved data directly and do so before they ask a service for anything. Results are compared
 * mostly through the text of the map, which holds a row for each folded act or visible stage.
 */
#include "CampaignFixture.h"

#include "castle/campaign/CampaignList.h"
#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/StoryActs.h"
#include "engine/data/DescribedJson.h"

namespace Corvane {
namespace {

constexpr auto Epic = StageDifficulty::Epic;

/// Two acts of two stages each, at both difficulties. The second one opens with six stars.
struct StoryActsTest : CampaignFixture {
    StoryActSettingCollection& Normal = Game.Settings<StoryActSettingCollection>();
    StoryActSettingCollection& Hard = Game.Add<StoryActSettingCollection>("Hard");
    StoryActSetting &First = AddAct(Normal, "First", {1, 2}), &Second = AddAct(Normal, "Second", {3, 4}),
                    &HardFirst = AddAct(Hard, "Hard first", {1, 2}),
                    &HardSecond = AddAct(Hard, "Hard second", {3, 4});

    StoryActsTest()
    {
        Hard.Difficulty = Epic;
        // Six is all that two stages can give at normal difficulty; at the hard one each stage
        // gives a single star, so two are all there.
        Second.UnlockCondition = Stars(First, 6);
        HardSecond.UnlockCondition = Stars(HardFirst, 2);
    }
    StoryActSetting& AddAct(StoryActSettingCollection& acts, const char* name, std::vector<int> stages)
    {
        StoryActSetting& act = Game.Add<StoryActSetting>(name, acts);
        for (const int stage : stages)
            act.Stages.push_back(Stage(stage));
        return act;
    }
    // Builds the condition from its type name and JSON, the way it is read from data. Stars(First,
    // 6) names the id of First and a requirement of 6.
    static std::unique_ptr<Condition> Stars(const StoryActSetting& act, int stars)
    {
        auto condition = eng::make<Condition>("ConditionStoryActStars");
        eng::fromJson(eng::Json::parse(R"({"m_StoryActSettingId": [")" + act.GetId()
                          + R"("], "m_StarsRequired": )" + std::to_string(stars) + "}"),
            *condition);
        return condition;
    }
    StoryActs& Acts() { return Game.Service<StoryActs>(); }
    CampaignList& List() { return Game.Service<CampaignList>(); }
    bool IsActNews() { return Game.Service<CampaignNews>().HasAct(); }
    // Writes a folded act as its name, and a stage with the first and last row of its act. Rows
    // count from 0, so stages behind one folded act read 1-2.
    std::string Map()
    {
        std::string map;
        for (const StoryActPair& entry : List().GetStoryActPair())
            map += entry.IsActShown() ? entry.StoryActSettingId->GetName() + "; "
                                      : entry.StageSettingId->GetName() + " of "
                    + std::to_string(entry.FirstIndex) + "-" + std::to_string(entry.LastIndex) + "; ";
        return map;
    }
};

TEST_F(StoryActsTest, OpenWithTheStarsOfTheirOwnDifficulty)
{
    Play(1, 1);
    Play(2, 0.5f);
    EXPECT_FALSE(Acts().IsStoryActUnlocked(Second)) << "five stars";
    EXPECT_FALSE(IsActNews());
    // Playing again raises stage 2 from two stars to three, which makes six with stage 1.
    Play(2, 1);
    EXPECT_TRUE(IsActNews());
    EXPECT_TRUE(Acts().IsStoryActUnlocked(Second));
    EXPECT_FALSE(Acts().IsStoryActUnlocked(HardSecond)) << "normal stars don't count";

    Play(1, 1, Epic);
    // Hard stars are counted apart: one of two here, while the normal act keeps its six.
    EXPECT_EQ(Acts().GetStarsFromAct(HardFirst), eng::Int2(1, 2));
    EXPECT_EQ(Acts().GetStarsFromAct(First), eng::Int2(6, 6));
    Play(2, 1, Epic);
    EXPECT_EQ(Acts().GetHighestUnlockedAct(Epic), StoryActSettingId(HardSecond));
}

TEST_F(StoryActsTest, TheMapShowsFoldedActsAndStagesOfOthers)
{
    EXPECT_EQ(Map(), "Stage 1 of 0-1; Stage 2 of 0-1; Second; ");
    // True folds an act into one row and false spreads out its stages, so this turns the first map
    // around.
    List().SetStoryActShown(First, true);
    List().SetStoryActShown(Second, false);
    EXPECT_EQ(Map(), "First; Stage 3 of 1-2; Stage 4 of 1-2; ");
    EXPECT_EQ(List().GetStageScrollIndex(Stage(4).GetGuid()), 2);
    // A hidden stage leads to the row of its act, which is row 0.
    EXPECT_EQ(List().GetStageScrollIndex(Stage(2).GetGuid()), 0) << "its act is folded";
    List().SetScrollInitialized(2);

    Castle().SetDifficulty(Epic);
    EXPECT_EQ(Map(), "Stage 1 of 0-1; Stage 2 of 0-1; Hard second; ");
    // The position 2 set above belonged to the other list and is forgotten with the change of
    // difficulty.
    EXPECT_EQ(List().GetLastScrollIndex(), -1);
}

TEST_F(StoryActsTest, EveryStartBeginsWithTheNormalStages)
{
    StageDataV2& data = Game.UserData<StageDataV2>();
    data.LoadData({Main});
    // Writes a victory straight into the saved data, with its three normal chests collected, so
    // that nothing there waits to be claimed.
    const auto win = [&](int stage, StageStars stars) {
        StageProgress& progress = data.ChangeStage(Stage(stage)).Progress;
        progress = {1, static_cast<int>(stars), {}};
        for (size_t chest = 0; chest < 3; ++chest)
            progress.Chests.Add(chest);
    };
    for (const int stage : {1, 2})
        win(stage, StageStars::CommonStars | StageStars::Star4);
    win(3, StageStars::CommonStars);
    win(4, StageStars::Star1);
    // The act needs its data before ChangeAct can hand it out for the next line to change.
    data.InitActData({First});
    data.ChangeAct(First)->Progress.IsRewardClaimed = 1;
    // The finished act whose reward was claimed starts folded, and the one still in progress
    // starts open.
    EXPECT_EQ(Map(), "First; Stage 3 of 1-2; Stage 4 of 1-2; ");
    EXPECT_NE(Castle().GetSelectedDifficulty(), Epic) << "though all of them are won";
    // Stages 1 and 2 have their hard star and stage 3 doesn't, so it is the next one.
    EXPECT_EQ(Acts().GetNewestStage(Epic), Stage(3));
}

TEST_F(StoryActsTest, OldPlayersFindTheActsOpenThatTheyHadReached)
{
    StageDataV2& data = Game.UserData<StageDataV2>();
    data.LoadData({Main});
    // One normal star each gives the first act 2 of the 6 it needs. Having won stage 3 is what
    // opens the second act, since no act data was saved.
    for (const int stage : {1, 2, 3})
        data.ChangeStage(Stage(stage)).Progress
            = {1, static_cast<int>(StageStars::Star1 | StageStars::Star4), {}};
    EXPECT_TRUE(Acts().IsStoryActUnlocked(Second)) << "without its stars";
    EXPECT_TRUE(Acts().IsStoryActUnlocked(HardSecond));
    EXPECT_EQ(Open(Epic), "111-") << "all up to the highest hard victory";
    EXPECT_TRUE(IsActNews());
}

} // namespace
} // namespace Corvane
