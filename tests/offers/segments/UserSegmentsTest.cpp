#include "offers/segments/IUserSegmentation.h"

#include "TestGame.h"
#include "userdata/CommonData.h"

namespace Corvane {
namespace {

class NeverTrue final : public Condition {
    DESCRIBED(NeverTrue, Condition)
    bool Holds(const IContext&) const override { return false; }
};

/// Whatever the test says.
class TestSegment final : public UserSegmentSettings {
    DESCRIBED(TestSegment, UserSegmentSettings)
public:
    float Value = 0;

private:
    float Measure(IContext&) const override { return Value; }
};

struct UserSegments : testing::Test {
    TestGame game;
    TestSegment& segment = game.Add<TestSegment>("Steps", game.Settings<UserSegmentCollection>());
    std::vector<UserSegmentTierSetting*> tiers;

    UserSegments()
    {
        for (const float goal : {10.f, 50.f, 100.f}) {
            tiers.push_back(&game.Add<UserSegmentTierSetting>("up to " + std::to_string(goal), segment));
            tiers.back()->GoalForTierUp = goal;
        }
    }
};

TEST_F(UserSegments, MoveThePlayerByOneReading)
{
    struct Case {
        const char* Why;
        int Before;
        float Progress;
        int After;
    };
    const Case cases[] = {
        {"two at once", 0, 60, 2},
        {"the last one isn't left", 0, 200, 2},
        {"exactly the goal", 0, 10, 1},
        {"down again", 2, 5, 0},
        {"half of the way down", 2, 20, 1},
        {"nothing changes", 1, 20, 1},
    };
    for (const Case& c : cases)
        EXPECT_EQ(segment.GetTier(c.Before, c.Progress, game.Context), c.After) << c.Why;
    tiers[1]->TierUpCondition = std::make_unique<NeverTrue>();
    EXPECT_EQ(segment.GetTier(0, 200, game.Context), 1) << "it must hold in each tier on the way";
    EXPECT_EQ(segment.GetTier(1, 0, game.Context), 1) << "nor down";
}

TEST_F(UserSegments, AnswerConditions)
{
    auto& segmentation = game.Service<IUserSegmentation>();
    const UserSegmentTierSettingId low(*tiers[0]), middle(*tiers[1]);
    game.Advance(3);
    EXPECT_TRUE(segmentation.IsInAllActiveSegments({low}));
    segment.Value = 20;
    game.Advance(3);
    EXPECT_TRUE(segmentation.IsInAllActiveSegments({middle}));
    EXPECT_FALSE(segmentation.IsInAllActiveSegments({low, middle}));
    EXPECT_TRUE(segmentation.IsInAllActiveSegments({}));
    EXPECT_EQ(segmentation.GetUserSuperSegment(), "U_?");
}

} // namespace
} // namespace Corvane
