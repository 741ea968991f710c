/*
 * Checks, over a table of displays, where the picture goes when its height must stay between 1.25
 * and 7/3 times its width.
 */
#include "ui/viewport/ViewportGeometry.h"

#include <gtest/gtest.h>

namespace Corvane {

TEST(ViewportGeometry, KeepsTheGamesShape)
{
    struct Case {
        const char* Why;
        eng::Vec2 Display;
        float Reservation;
        eng::Rect Fitted;
    };
    // At 1080 wide, 7/3 allows 2520 of 2640, so 60 stay free on either side; 1600 high needs 1280
    // at 1.25.
    const Case cases[] = {
        {"a usual phone is filled", {1080, 1920}, 0, {0, 0, 1080, 1920}},
        {"a slim one has bars above and below", {1080, 2640}, 0, {0, 60, 1080, 2520}},
        {"a square one left and right", {1600, 1600}, 0, {160, 0, 1280, 1600}},
        {"a banner takes its band", {1080, 1920}, 150, {0, 150, 1080, 1770}},
        {"a band can't be less than nothing", {1080, 1920}, -5, {0, 0, 1080, 1920}},
        {"nor leave nothing", {1080, 1920}, 1920, {}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(ViewportGeometry::Fit(c.Display, c.Reservation, 1.25f, 7 / 3.f), c.Fitted) << c.Why;
}

} // namespace Corvane
