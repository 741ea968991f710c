#include "cards/estimates/DescribeRise.h"

#include "engine/data/Format.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(DescribeRise, ShowsThatFiguresDiffer)
{
    struct Case {
        const char* Why;
        double Now, Then;
        int Decimals;
        const char *From, *To;
    };
    const Case cases[] = {
        {"whole numbers do", 120.2, 131.4, 0, "120", "131"},
        {"they would look the same", 120.2, 120.4, 0, "120.2", "120.4"},
        {"in tenths, too", 1.21, 1.24, 1, "1.21", "1.24"},
        {"nothing rises", 120.2, 120.2, 0, "120", "120"},
        {"nobody could see it", 5, 5.00001, 1, "5", "5"},
    };
    const auto write = [](double number, int decimals) {
        return eng::format("{0:0." + std::string(static_cast<size_t>(decimals), '#') + "}", number);
    };
    for (const Case& c : cases)
        EXPECT_EQ(
            WriteApart(c.Now, c.Then, c.Decimals, write), std::pair(std::string(c.From), std::string(c.To)))
            << c.Why;
}

} // namespace
} // namespace Corvane
