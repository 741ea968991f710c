/*
 * Checks Roman numerals from 0, which gives an empty text, up to 3999, the highest that the seven
 * letters can write in the usual way. Numbers outside that range throw.
 */
#include "core/RomanString.h"

#include "engine/base/Error.h"

#include <gtest/gtest.h>

TEST(RomanString, WritesEveryKindOfDigit)
{
    using Corvane::ToRomanString;
    const std::pair<int, const char*> cases[] = {
        {0, ""}, {4, "IV"}, {14, "XIV"}, {1994, "MCMXCIV"}, {3888, "MMMDCCCLXXXVIII"}, {3999, "MMMCMXCIX"}};
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(ToRomanString(value), expected);
    EXPECT_THROW(ToRomanString(4000), eng::Error);
    EXPECT_THROW(ToRomanString(-1), eng::Error);
}
