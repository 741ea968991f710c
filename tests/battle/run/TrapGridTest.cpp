/*
 * Checks how many squares TrapGrid hands out for a wish, and that they lie where they were asked
 * for. The choice is random, so each expectation has to hold for twenty seeds, with a new grid for
 * each.
 */
#include "battle/run/spawning/TrapGrid.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(TrapGrid, FindsRoomForAsManyTrapsAsFit)
{
    // Both corners are included: columns 0 to 4 and rows 0 to 1 make ten squares.
    constexpr eng::Int4 Area(0, 0, 4, 1); // two rows of five
    struct Case {
        const char* Why;
        TrapGrid::Wish Wish;
        size_t Squares;
    };
    // After the boundary come the number of blocks and their width. Blocks six wide do not fit
    // rows of five, so that wish yields nothing.
    const Case cases[] = {
        {"one", {Area}, 1},
        {"all squares", {Area, 10}, 10},
        {"no more than there are", {Area, 14}, 10},
        {"a row of its own", {{0, 1, 4, 1}, 7}, 5},
        {"a narrow part of it", {{1, 0, 2, 0}, 5}, 2},
        {"too wide", {Area, 3, 6}, 0},
        {"nowhere", {{9, 0, 12, 1}, 2}, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        for (uint32_t seed = 0; seed < 20; ++seed) {
            eng::Generator random(seed);
            TrapGrid grid;
            grid.Clear(Area);
            const std::vector<eng::Int2> places = grid.Place(c.Wish, random);
            EXPECT_EQ(places.size(), c.Squares);
            for (const eng::Int2 place : places) {
                EXPECT_TRUE(place.x >= c.Wish.Boundary.x && place.x <= c.Wish.Boundary.z);
                EXPECT_TRUE(place.y >= c.Wish.Boundary.y && place.y <= c.Wish.Boundary.w);
            }
        }
    }
}

TEST(TrapGrid, KeepsBlocksTogetherWithSpaceAround)
{
    for (uint32_t seed = 0; seed < 20; ++seed) {
        eng::Generator random(seed);
        TrapGrid grid;
        grid.Clear({0, 0, 6, 0});
        const auto places = grid.Place({{0, 0, 6, 0}, 1, 2, true}, random);
        ASSERT_EQ(places.size(), 2u);
        EXPECT_EQ(places[1].x, places[0].x + 1);
        // Only the first square of the pair is freed. A plain wish fits there again, and the
        // second such wish finds it taken.
        grid.Free(places[0]);
        EXPECT_EQ(grid.Place({{places[0].x, 0, places[0].x, 0}}, random).size(), 1u) << "it has room again";
        EXPECT_TRUE(grid.Place({{places[0].x, 0, places[0].x, 0}}, random).empty());
    }
}

} // namespace
} // namespace Corvane
