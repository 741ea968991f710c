#include "cards/DescribeRise.h"

#include "engine/base/Maths.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"

namespace Corvane {

std::string DescribeRise(const char* term, const std::string& who, double now, double then)
{
    constexpr double Small = 100; // where a tenth counts
    const bool needsTenths = then < Small || (now != then && eng::nearest(now) == eng::nearest(then));
    const auto text = [needsTenths](double number) {
        return needsTenths ? eng::formatForPlayer("{0:0.#}", number) : eng::countForPlayer(number);
    };
    return eng::format(eng::translate(term), who, text(now), text(then));
}

} // namespace Corvane
