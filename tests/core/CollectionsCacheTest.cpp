/*
 * Checks the cache that lends out vectors by size. The address of a list's data shows whether the
 * same memory came back or a new list was made.
 */
#include "core/pools/CollectionsCache.h"

#include <gtest/gtest.h>

#include <utility>

namespace Corvane {
namespace {

struct CollectionsCacheTest : testing::Test {
    // The cache is shared by the whole process, so each test has to empty it first.
    CollectionsCacheTest() { CollectionsCache::ClearAll(); }
};

TEST_F(CollectionsCacheTest, SortsListsByPowersOfTwo)
{
    // Sizes are rounded up to a power of two, at least 8: 9 gets 16 and 17 gets 32.
    for (const auto& [wanted, room] : {std::pair(-5, 8u), {0, 8u}, {8, 8u}, {9, 16u}, {16, 16u}, {17, 32u}})
        EXPECT_EQ(CollectionsCache::GetList<int>(wanted).capacity(), room) << wanted;
}

TEST_F(CollectionsCacheTest, LendsTheLastOneAgainEmptyAndOnlyToWhoWantsItsSize)
{
    const int* place = nullptr;
    {
        ScratchList<int> list(10);
        *list = {1, 2, 3};
        place = list->data();
    }
    {
        ScratchList<int> again(12);
        EXPECT_TRUE(again->empty());
        EXPECT_EQ(again->data(), place);
        again->resize(32); // it grows while it is out
        // Growing moved the data. The list now goes back among those of 32, where a wish for 20
        // finds it.
        place = again->data();
    }
    EXPECT_EQ(CollectionsCache::GetList<int>(10).capacity(), 16u) << "the large one stays for who needs it";
    EXPECT_EQ(CollectionsCache::GetList<int>(20).data(), place);
}

TEST_F(CollectionsCacheTest, TakesBackWhatWasOutWhileAllWasCleared)
{
    std::vector<int> list = CollectionsCache::GetList<int>(8);
    const int* place = list.data();
    CollectionsCache::ClearAll();
    // Moving a vector keeps its memory, so the address stays comparable.
    CollectionsCache::ReturnList(std::move(list));
    EXPECT_EQ(CollectionsCache::GetList<int>(8).data(), place);
}

} // namespace
} // namespace Corvane
