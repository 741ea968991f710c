#include "harness/Tries.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <optional>

namespace harness {

namespace {

std::optional<uint32_t> wishedSeed;
std::optional<int> wishedCount;

} // namespace

bool takeWish(const std::string& word)
{
    const size_t sign = word.find('=');
    const std::string name = word.substr(0, sign);
    if (sign == std::string::npos || (name != "seed" && name != "tries"))
        return false;
    const unsigned long value = std::stoul(word.substr(sign + 1));
    if (name == "seed")
        wishedSeed = static_cast<uint32_t>(value);
    else
        wishedCount = static_cast<int>(value);
    return true;
}

uint32_t firstSeed()
{
    static const auto drawn = static_cast<uint32_t>(
        std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1));
    return wishedSeed.value_or(drawn);
}

std::vector<Tries> tries(int count, int inOneProcess)
{
    std::vector<Tries> all;
    uint32_t seed = firstSeed();
    for (int left = wishedCount.value_or(count); left > 0; left -= inOneProcess) {
        all.push_back({seed, std::min(left, inOneProcess)});
        seed += static_cast<uint32_t>(inOneProcess);
    }
    return all;
}

std::string seedOf(const testing::TestParamInfo<Tries>& test)
{
    return std::to_string(test.param.seed);
}

void LongTest::SetUp()
{
    const std::string suite = testing::UnitTest::GetInstance()->current_test_suite()->name();
    std::printf("Again: ./test long %s seed=%u tries=%d\n", suite.substr(suite.find('/') + 1).c_str(),
        GetParam().seed, GetParam().count);
    std::fflush(stdout);
}

} // namespace harness
