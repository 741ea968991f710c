/*
 * Provides the shared generators, random bytes from the system and gradient noise. `noise` finds
 * the grid cell of a point, takes a part from each of its four corners through `cornerPart` and
 * blends them by `eased` shares. It draws from no generator: the same point gives the same value.
 */
#include "engine/data/Random.h"

#include "engine/base/Error.h"

#include <array>
#include <cerrno>
#include <sys/random.h>

namespace eng {

namespace {

/// How much a corner of the grid adds at a point that far from it; each corner has a direction of its own.
float cornerPart(int32_t column, int32_t row, Vec2 away)
{
    constexpr float Half = 0.70710678f;
    static constexpr std::array<std::array<float, 2>, 8> Directions{
        {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {Half, Half}, {-Half, Half}, {Half, -Half}, {-Half, -Half}}};
    // The hash depends on the corner alone, so neighbouring cells agree on the direction at a
    // corner they share. Its lowest three bits pick one of the eight.
    uint32_t mixed = static_cast<uint32_t>(column) * 0x8DA6B343u ^ static_cast<uint32_t>(row) * 0xD8163841u;
    mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
    const auto& direction = Directions[(mixed ^ mixed >> 13) & 7];
    return direction[0] * away.x + direction[1] * away.y;
}

float eased(float share)
{
    // Runs from 0 to 1 with 0.5 in the middle. Its slope is zero at both ends, so cells join
    // without a crease.
    return share * share * share * (share * (share * 6 - 15) + 10);
}

} // namespace

void throwBadRange(double low, double high)
{
    throw Error(ErrorKind::Argument, "no range: " + std::to_string(low) + " to " + std::to_string(high));
}

void Generator::seedFreshly()
{
    m_state = StrongRandom().bits();
}

Generator& sharedRandom()
{
    // Begins with seed 0, so it gives the same sequence in each run until it is seeded.
    static Generator generator;
    return generator;
}

Generator& visualRandom()
{
    static Generator generator;
    return generator;
}

void StrongRandom::fill(std::span<uint8_t> bytes)
{
    while (!bytes.empty()) {
        // May give fewer bytes than asked, so the loop goes on with the rest. An interrupted call
        // counts as zero bytes and is repeated.
        const ssize_t count = getrandom(bytes.data(), bytes.size(), 0);
        if (count < 0 && errno != EINTR)
            throw Error(ErrorKind::Cryptographic, "the system gives no random bytes");
        bytes = bytes.subspan(static_cast<size_t>(std::max<ssize_t>(count, 0)));
    }
}

uint64_t StrongRandom::bits()
{
    std::array<uint8_t, 8> bytes{};
    fill(bytes);
    uint64_t bits = 0;
    for (const uint8_t byte : bytes)
        bits = bits << 8 | byte;
    return bits;
}

float noise(float x, float y)
{
    constexpr float Strength = 0.70710678f; // the largest sum of the corners' parts
    const float left = std::floor(x), low = std::floor(y);
    const auto column = cut<int32_t>(static_cast<double>(left)), row = cut<int32_t>(static_cast<double>(low));
    const Vec2 in(x - left, y - low);
    const auto part = [&](int32_t right, int32_t up) {
        // Unsigned, so that the far edge of the grid wraps.
        return cornerPart(static_cast<int32_t>(static_cast<uint32_t>(column) + static_cast<uint32_t>(right)),
            static_cast<int32_t>(static_cast<uint32_t>(row) + static_cast<uint32_t>(up)),
            in - Vec2(static_cast<float>(right), static_cast<float>(up)));
    };
    const float sum = mix(
        mix(part(0, 0), part(1, 0), eased(in.x)), mix(part(0, 1), part(1, 1), eased(in.x)), eased(in.y));
    // Maps -Strength to 0 and Strength to 1. At a whole point the one corner with any weight is at
    // distance zero, hence 0.5.
    return 0.5f + sum / (2 * Strength);
}

} // namespace eng
