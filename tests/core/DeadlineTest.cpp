/*
 * Checks when a day that ends at a given midnight counts as over, also after the clock was set
 * back.
 */
#include "core/Deadline.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(Deadline, EndsADayAtItsMidnight)
{
    struct Case {
        const char* Why;
        eng::DateTime Now;
        bool IsOver;
    };
    const Case cases[] = {
        {"the day's last second", {2024, 5, 2, 23, 59, 59}, false},
        {"midnight", {2024, 5, 3}, true},
        {"at 1:00 the clock went from UTC+14 to UTC-12", {2024, 4, 30, 23}, false},
        {"the day was set by a clock that ran ahead", {2024, 4, 29, 12}, true},
    };
    const Deadline midnight(eng::DateTime(2024, 5, 3));
    for (const Case& c : cases)
        EXPECT_EQ(midnight.IsDayOver(c.Now), c.IsOver) << c.Why;
}

} // namespace
} // namespace Corvane
