/*
 * Holds that a material's checksum depends on its numbers, colours and shader, whatever order they
 * were set in.
 */
#include "engine/render/Material.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(Material, ChecksumsFollowTheContentAlone)
{
    const PropertyId colour("_Colour"), width("_Width");
    Material a, b;
    a.setColour(colour, {1, 0, 0, 1});
    a.setNumber(width, 2);
    b.setNumber(width, 2);
    b.setColour(colour, {1, 0, 0, 1});
    EXPECT_EQ(a.checksum(), b.checksum()) << "the order of setting doesn't count";

    b.setNumber(width, 3);
    EXPECT_NE(a.checksum(), b.checksum());
    // Back to 2 first, so that the shader is the one difference left.
    b.setNumber(width, 2);
    b.setShader("unlit");
    EXPECT_NE(a.checksum(), b.checksum());
}

} // namespace
