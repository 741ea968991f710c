/*
 * Pins down how damage numbers are shortened: exact values are cut, estimates are rounded.
 */
#include "ui/flyovers/FlyOverDamageFormatter.h"

#include <gtest/gtest.h>

namespace Corvane {

TEST(FlyOverDamageFormatter, CutsLargeNumbersShort)
{
    // 10'099 is 10.099k, cut to 10.0 and shown without the zero; 123'456 keeps no decimal at all.
    // INT64_MIN has no positive counterpart, so it can't simply be negated.
    const std::pair<int64_t, const char*> cases[] = {{0, "0"}, {9'999, "9999"}, {10'000, "10k"},
        {10'099, "10k"}, {10'100, "10.1k"}, {99'999, "99.9k"}, {123'456, "123k"}, {999'999, "999k"},
        {1'000'000, "1M"}, {1'250'000, "1.2M"}, {2'000'000'000, "2B"}, {999'999'999'999, "999B"},
        {1'500'000'000'000'000, "1500T"}, {-12'345, "-12.3k"}, {INT64_MIN, "-9223372T"}};
    for (const auto& [value, text] : cases)
        EXPECT_EQ(FlyOverDamageFormatter::Format(value), text);
}

TEST(FlyOverDamageFormatter, RoundsEstimatesToWhatTheyCanHold)
{
    // 62.9 goes to the nearest ten, 2754 to the nearest hundred.
    const std::pair<double, const char*> cases[]
        = {{0, "0"}, {0.31, "0.3"}, {7.3, "7"}, {14.6, "15"}, {49.7, "50"}, {62.9, "60"}, {237, "240"},
            {499, "500"}, {2754, "2800"}, {12'345, "12k"}, {1'260'000, "1.3M"}};
    for (const auto& [value, text] : cases)
        EXPECT_EQ(FlyOverDamageFormatter::FormatEstimate(value), text);
}

} // namespace Corvane
