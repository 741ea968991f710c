/*
 * Calls the drawing helpers of GizmosExtension and counts the lines and faces that reach the
 * engine's current Gizmos. The first test goes through a table of shapes, including degenerate
 * ones, and the second looks at the geometry and colour of single lines. Drawings last until the
 * engine advances, so counts have to be read in the frame that drew them.
 */
#include "device/debug/GizmosExtension.h"

#include "engine/app/Engine.h"
#include "engine/render/Gizmos.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

using Draw = GizmosExtension;
using eng::Vec3;

TEST(Gizmos, DrawWhatTheyAreAskedForAndNoMore)
{
    eng::Engine engine{{}};
    struct Case {
        const char* Why;
        void (*Act)();
        size_t Lines, Faces;
    };
    // The lambdas capture nothing, so they convert to plain function pointers. The box cast counts
    // 12 edges at the start, 8 lines along the way and 12 edges at the end, 32 in all; the ball's
    // 96 lines are 3 circles of 32.
    const Case cases[] = {
        {"a point is a cross", [] { Draw::DrawPoint({1, 2, 3}); }, 3, 0},
        {"a box has 12 edges", [] { Draw::DrawBox({0, 0, 0}, {1, 1, 1}, {1, 0, 0, 0}); }, 12, 0},
        {"its way has 8 more, and the box at its end",
            [] { Draw::DrawBoxCastBox({0, 0, 0}, {1, 1, 1}, {1, 0, 0, 0}, {0, 0, 1}, 5); }, 32, 0},
        {"an arrow to nowhere is nothing", [] { Draw::DrawArrow({0, 0, 0}, {0, 0, 0}); }, 0, 0},
        {"without an angle it has no head", [] { Draw::DrawArrow({0, 0, 0}, {0, 0, 2}, {1, 0, 0, 1}, 0); }, 1,
            0},
        {"a capsule without length is a ball of 3 circles", [] { Draw::DrawCapsule({1, 1, 1}, {1, 1, 1}); },
            96, 0},
        {"a plane without width is nothing", [] { Draw::DrawPlane({1, 1, 1}, {1, 1, 1}, {0, 1, 0}); }, 0, 0},
        {"else it is one face", [] { Draw::DrawPlane({0, 0, 0}, {1, 0, 0}, {0, 1, 0}); }, 0, 1},
    };
    for (const Case& c : cases) {
        engine.advance(0.02); // what was drawn before is gone
        c.Act();
        EXPECT_EQ(eng::Gizmos::current().lines().size(), c.Lines) << c.Why;
        EXPECT_EQ(eng::Gizmos::current().faceCount(), c.Faces) << c.Why;
    }
}

TEST(Gizmos, RoundOnesKeepTheirRadiusAndThePenItsColour)
{
    eng::Engine engine{{}};
    eng::Gizmos& gizmos = eng::Gizmos::current();
    // Differs from the colour handed to DrawCircle, so a pen that isn't put back would show.
    gizmos.pen = {0, 1, 0, 1};
    Draw::DrawCircle({0, 5, 0}, {0, 0, 0}, {1, 0, 0, 1}, 2);
    EXPECT_EQ(gizmos.pen, (eng::Colour{0, 1, 0, 1}));
    // Stops here on a wrong count, since the loop below would pass on an empty list.
    ASSERT_EQ(gizmos.lines().size(), 90u);
    for (const eng::Gizmos::Line& line : gizmos.lines()) {
        EXPECT_NEAR(glm::distance(line.from, Vec3(0, 5, 0)), 2, 1e-4);
        EXPECT_NEAR(line.from.y, 5, 1e-4) << "it lies flat where no direction is given";
        EXPECT_EQ(line.colour, (eng::Colour{1, 0, 0, 1}));
    }
}

} // namespace
} // namespace Corvane
