/*
 * Holds one pool for each element type in use and the rule by which lists are sorted into buckets.
 */
#include "core/pools/CollectionsCache.h"

#include <algorithm>
#include <bit>

namespace Corvane {

void CollectionsCache::ClearAll()
{
    for (const auto& [type, pool] : Pools())
        pool->Clear();
}

int CollectionsCache::BucketSize(int capacity)
{
    constexpr int Least = 8;
    // 5 gives 8, 9 gives 16, and 16 stays. Raising to the least first keeps a negative capacity
    // from turning into a huge unsigned one.
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::max(capacity, Least))));
}

std::unordered_map<std::type_index, std::unique_ptr<ICacheBehaviour>>& CollectionsCache::Pools()
{
    static std::unordered_map<std::type_index, std::unique_ptr<ICacheBehaviour>> pools;
    return pools;
}

} // namespace Corvane
