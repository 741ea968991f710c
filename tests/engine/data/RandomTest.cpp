/*
 * Checks the seeded generator, the choice by weight and the noise function. The generators have
 * fixed seeds, so their statistical bounds give the same result in each run. Since a draw moves
 * the generator on, the order of calls is part of what the replay test expects.
 */
#include "engine/data/Weighted.h"

#include "engine/base/Error.h"

#include <array>
#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(Random, ReplaysSavedSeedsForEver)
{
    // These numbers are part of players' saves: never change them.
    Generator random(12345);
    // Adding, removing or swapping a draw here shifts the numbers that follow, down to the
    // shuffled order.
    EXPECT_EQ(random.bits(), 0x22118258A9D111A0u);
    EXPECT_EQ(random.range(0, 1000), 204);
    EXPECT_EQ(random.range(-5, 6), -4);
    EXPECT_EQ(random.share(), 0.17611780724496118);
    std::array<int, 6> order{0, 1, 2, 3, 4, 5};
    random.shuffle(order);
    EXPECT_EQ(order, (std::array{2, 5, 4, 0, 1, 3}));
}

TEST(Random, KeepsToItsRanges)
{
    Generator random(1);
    // An empty range gives its lower bound; only a reversed one throws.
    EXPECT_EQ(random.range(4, 4), 4);
    EXPECT_THROW(random.range(4, 3), Error);
    EXPECT_THROW(random.range(0.f, std::nanf("")), Error);
    // The width of this range doesn't fit into a signed 64-bit number.
    const int64_t wide = random.range(INT64_MIN, INT64_MAX);
    EXPECT_NE(wide, random.range(INT64_MIN, INT64_MAX));
    std::array<int, 3> seen{};
    for (int i = 0; i < 3000; ++i) {
        // The upper bound is left out for whole numbers: -1, 0 and 1 become the indices 0 to 2.
        ++seen[static_cast<size_t>(random.range(-1, 2) + 1)];
        const float fraction = random.range(0.1f, 0.2f);
        // With floats rounding may reach the upper bound, so it is allowed.
        EXPECT_TRUE(fraction >= 0.1f && fraction <= 0.2f);
        EXPECT_LE(glm::length(random.inUnitCircle()), 1.f);
    }
    for (const int count : seen)
        EXPECT_NEAR(count, 1000, 100);
}

TEST(Random, PicksByWeight)
{
    Weighted<char> picks;
    picks.build(7);
    // With nothing to choose from, pick returns null, so callers must check before they
    // dereference.
    EXPECT_EQ(picks.pick(), nullptr);
    picks.add('a', 1);
    picks.add('b', 3);
    picks.add('c', 0);
    picks.add('d', -1);
    // Weights of zero and below are not taken in, which leaves a and b at 1 to 3: about 3000 of
    // 4000 picks are b.
    EXPECT_EQ(picks.count(), 2u);
    int seen = 0;
    for (int i = 0; i < 4000; ++i)
        seen += *picks.pick() == 'b';
    EXPECT_NEAR(seen, 3000, 120);
    EXPECT_TRUE(picks.remove('b'));
    EXPECT_FALSE(picks.remove('b'));
    EXPECT_EQ(*picks.pick(), 'a');
}

TEST(Random, MakesSmoothNoise)
{
    float least = 1, most = 0;
    for (int i = 0; i < 10'000; ++i) {
        // Covers negative and positive x, from -1000 to about 2700, off the whole numbers for
        // nearly the whole way.
        const float x = static_cast<float>(i) * 0.37f - 1000, y = static_cast<float>(i % 97) * 0.61f;
        const float here = noise(x, y);
        least = std::min(least, here);
        most = std::max(most, here);
        EXPECT_NEAR(here, noise(x + 0.001f, y), 0.01f);
    }
    EXPECT_TRUE(least >= 0 && least < 0.2f && most > 0.8f && most <= 1);
    // At these whole coordinates the noise is exactly in the middle of its range.
    EXPECT_EQ(noise(3, -8), 0.5f);
}

} // namespace
