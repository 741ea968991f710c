/*
 * Asks twice in a row for the heirs of Component and wants more than twenty, the same both times.
 */
#include "engine/objects/Object.h"

#include <gtest/gtest.h>

TEST(Type, KnowsAllHeirsFromTheFirstCallOn)
{
    const auto first = eng::Type::heirsOf(eng::typeOf<eng::Component>());
    EXPECT_GT(first.size(), 20u);
    EXPECT_EQ(first, eng::Type::heirsOf(eng::typeOf<eng::Component>()));
}
