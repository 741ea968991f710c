/*
 * Writes a figure as it is now and as it will be into a translated line, with just enough decimals
 * that the two don't read alike.
 */
#include "cards/estimates/DescribeRise.h"

#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"

namespace Corvane {

std::string DescribeRise(const char* term, const std::string& who, double now, double then)
{
    constexpr double Small = 100; // where a tenth counts
    const auto write = [](double number, int decimals) {
        return decimals == 0
            ? eng::countForPlayer(number)
            : eng::formatForPlayer("{0:0." + std::string(static_cast<size_t>(decimals), '#') + "}", number);
    };
    const auto [from, to] = WriteApart(now, then, then < Small ? 1 : 0, write);
    return eng::format(eng::translate(term), who, from, to);
}

std::pair<std::string, std::string> WriteApart(double now, double then, int decimals,
    const std::function<std::string(double number, int decimals)>& write)
{
    constexpr int Most = 3;
    std::pair texts{write(now, decimals), write(then, decimals)};
    // Equal numbers stop at once, as no decimal tells them apart. 74.01 and 74.04 both read 74
    // with one decimal, so a second is tried.
    while (now != then && texts.first == texts.second && decimals < Most) {
        ++decimals;
        texts = {write(now, decimals), write(then, decimals)};
    }
    return texts;
}

} // namespace Corvane
