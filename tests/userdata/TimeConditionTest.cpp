#include "engine/data/DescribedJson.h"
#include "framework/Condition.h"
#include "framework/Context.h"
#include "framework/ITimeCondition.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(TimeConditions, GiveTheWindowOfNowOrTheNextOne)
{
    constexpr int64_t Hour = eng::TimeSpan::TicksPerHour;
    const std::string day = R"({"$type": "ConditionTimeTodayStartOfDay", "m_Duration": )";
    const std::string monday = R"({"$type": "ConditionTimeDayOfWeek", "m_Day": "Monday", "m_Duration": )";
    struct Case {
        const char* Why;
        std::string Condition;
        int64_t Hours;
        eng::DateTime Now, Start, End;
    };
    const Case cases[] = {
        // 2 June 2024 is a Sunday
        {"today", day, 24, {2024, 6, 2, 23}, {2024, 6, 2}, {2024, 6, 3}},
        {"midnight belongs to the new day", day, 24, {2024, 6, 3}, {2024, 6, 3}, {2024, 6, 4}},
        {"the morning is over", day, 12, {2024, 6, 2, 12}, {2024, 6, 3}, {2024, 6, 3, 12}},
        {"the week ends with Sunday", monday, 168, {2024, 6, 2, 23}, {2024, 5, 27}, {2024, 6, 3}},
        {"a new week", monday, 168, {2024, 6, 3}, {2024, 6, 3}, {2024, 6, 10}},
        {"Monday is over", monday, 24, {2024, 6, 2}, {2024, 6, 3}, {2024, 6, 4}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const std::string json = c.Condition + std::to_string(c.Hours * Hour) + "}";
        const auto condition = eng::makeFromJson<Condition>(eng::Json::parse(json));
        const auto window = dynamic_cast<const ITimeCondition&>(*condition).GetWindow(c.Now, Context());
        EXPECT_EQ(window.Start, c.Start);
        EXPECT_EQ(window.End, c.End);
    }
}

} // namespace
} // namespace Corvane
