/*
 * Checks a ladder of reward steps, where a rising count allows one claim after another. The ladder
 * holds the rules, LadderProgress holds the player's numbers, and each call is given the ladder to
 * measure against. Goals count either since the last reward or in all, and the last step ends the
 * ladder or repeats. Other tests cover the bar, damaged saves and the saved form.
 */
#include "inventory/RewardLadder.h"

#include "engine/data/DescribedJson.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

using Goals = RewardLadder::Goals;
using Last = RewardLadder::Last;

/// Steps of 10 and 50, and how the claims go on as the count rises.
struct Ladder : testing::Test {
    Ladder()
    {
        for (const int goal : {10, 50}) {
            Steps.emplace_back().Goal = goal;
            Steps.back().Rewards = {{ItemSettingsID()}};
        }
    }
    struct Moment {
        const char* Why;
        int Count;
        int Claims; // that this allows, one after the other
        int CountOfStep; // afterwards
    };
    // Progress carries over from one moment to the next, so their order matters.
    void Climb(Goals goals, Last last, std::initializer_list<Moment> moments)
    {
        const RewardLadder ladder{Steps, goals, last};
        for (const Moment& moment : moments) {
            SCOPED_TRACE(moment.Why);
            Progress.SetCount(moment.Count, ladder);
            int claims = 0;
            // Stops at 9, so a claim that never runs out fails the test and doesn't hang it.
            while (claims < 9 && Progress.Claim(ladder))
                ++claims;
            EXPECT_EQ(claims, moment.Claims);
            EXPECT_EQ(Progress.CountOfStep(ladder), moment.CountOfStep);
        }
    }
    RewardSteps Steps;
    LadderProgress Progress;
};

TEST_F(Ladder, CountsDeedsAnewForEachStepAndRepeatsTheLast)
{
    // Each claim moves the start by its goal: 10, then 60. At 165 the repeated goal of 50 is met
    // at 110 and 160, which leaves 5.
    Climb(Goals::SinceReward, Last::Repeats,
        {{"one is missing", 9, 0, 9}, {"the first step", 10, 1, 0}, {"one is missing", 59, 0, 49},
            {"the last step", 60, 1, 0}, {"and twice more", 165, 2, 5}});
}

TEST_F(Ladder, MeasuresValuesAgainstTheStepItself)
{
    // Here 50 means a value of 50, and its repeat comes at 100. At 52 both steps are met and 2 are
    // left over.
    Climb(Goals::InAll, Last::Repeats,
        {{"both steps at once", 52, 2, 2}, {"not twice the last", 99, 0, 49}, {"twice", 100, 1, 0},
            {"a smaller value takes nothing back", 60, 0, 0}});
}

TEST_F(Ladder, EndsWithTheLastStepAndCountsOn)
{
    // 10 + 50 are used up, so 61 leaves 1 and 500 leaves 440.
    Climb(
        Goals::SinceReward, Last::Ends, {{"both steps", 61, 2, 1}, {"there is none after it", 500, 0, 440}});
}

TEST_F(Ladder, BeginsAStreakAnewButKeepsWhatIsReached)
{
    Climb(Goals::SinceReward, Last::Repeats,
        {{"a streak of 7", 7, 0, 7}, {"it breaks", 1, 0, 1}, {"and grows again", 10, 1, 0},
            {"it breaks behind the reward", 1, 0, 1}});
    const RewardLadder ladder{Steps, Goals::SinceReward, Last::Repeats};
    // 75 has reached the goal of 50. When the streak falls to 1, those 50 are kept and the new 1
    // is added, while the 25 above the goal are lost.
    Progress.SetCount(75, ladder);
    Progress.SetCount(1, ladder);
    EXPECT_EQ(Progress.CountOfStep(ladder), 51) << "the reward still waits";
}

TEST_F(Ladder, GivesEachStepAnEqualPartOfItsBar)
{
    const RewardLadder ladder{Steps, Goals::InAll};
    // Two steps get half the bar each: 5 of 10 fills 0.25, and 20 is a quarter of the way from 10
    // to 50, so 0.5 + 0.125.
    EXPECT_FLOAT_EQ(ladder.Fill(5), 0.25f);
    EXPECT_FLOAT_EQ(ladder.Fill(20), 0.625f);
    EXPECT_FLOAT_EQ(ladder.Fill(99), 1);
}

TEST_F(Ladder, StandsDamagedNumbers)
{
    // Numbers at both ends of int, whose sums and differences would overflow. No exact result is
    // expected, only that none is negative.
    for (const char* saved : {R"({"D":{"x":2147483647,"y":2147483647,"z":-2147483648,"w":2147483647}})",
             R"({"D":{"x":-2147483648,"y":-2147483648,"z":2147483647,"w":2147483647}})"})
        for (const Goals goals : {Goals::SinceReward, Goals::InAll}) {
            SCOPED_TRACE(saved);
            eng::fromJson(eng::Json::parse(saved), Progress);
            const RewardLadder ladder{Steps, goals, Last::Repeats};
            EXPECT_GE(Progress.CountOfStep(ladder), 0);
            EXPECT_GE(Progress.TimesRewarded(), 0);
            Progress.Claim(ladder);
            Progress.SetCount(3, ladder);
            EXPECT_GE(Progress.CountOfStep(ladder), 0);
        }
}

TEST_F(Ladder, IsSavedAsEver)
{
    const char* saved = R"({"D":{"x":1,"y":45,"z":10,"w":0}})";
    eng::fromJson(eng::Json::parse(saved), Progress);
    // The saved 45 and 10 leave 35 for this step.
    EXPECT_EQ(Progress.CountOfStep({Steps}), 35);
    EXPECT_EQ(eng::toJson(Progress, {.savedOnly = true}).toText(), saved);
}

} // namespace
} // namespace Corvane
