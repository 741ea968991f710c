#include "designer/Career.h"
#include "engine/base/Log.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(Career, IsTheSameWithTheSameSeed)
{
    std::string errors;
    eng::setLogListener([&errors](eng::LogLevel level, const std::string& text) {
        if (level >= eng::LogLevel::Error)
            errors += text + "\n";
    });
    const auto play = [](uint32_t seed) {
        const std::vector<CareerBattle> battles = PlayCareer({.LastStage = 2}, seed);
        EXPECT_EQ(battles.size(), 2u);
        EXPECT_TRUE(battles.back().Win) << "everybody gets that far";
        EXPECT_EQ(battles.back().Stage, 2);
        return battles.back();
    };
    const CareerBattle first = play(1), again = play(1);
    EXPECT_EQ(first.Seconds, again.Seconds);
    EXPECT_EQ(first.WallHealth, again.WallHealth);
    EXPECT_EQ(first.Power, again.Power);
    eng::setLogListener({});
    EXPECT_EQ(errors, "");
}

} // namespace
} // namespace Corvane
