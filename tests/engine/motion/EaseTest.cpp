/*
 * Compares the easing curves at a quarter and half of the time with known values, then checks that
 * each named curve begins at exactly 0 and ends at exactly 1. The second loop goes through the
 * names of the enumeration, so a new curve is covered there as soon as it has a name.
 */
#include "engine/motion/Ease.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

TEST(Ease, StartsAndEndsExactlyAndKnowsItsWay)
{
    struct Case {
        Ease ease;
        float quarter, half; // how far after 1/4 and 1/2 of the time, from the formulas worked out by hand
    };
    // The values are rounded to four digits, hence the tolerance. Back and elastic curves leave
    // the range from 0 to 1, so users of an ease must not rely on it.
    const Case cases[] = {
        {Ease::Linear, 0.25f, 0.5f},
        {Ease::InSine, 0.0761f, 0.2929f},
        {Ease::OutSine, 0.3827f, 0.7071f},
        {Ease::InOutSine, 0.1464f, 0.5f},
        {Ease::InQuad, 0.0625f, 0.25f},
        {Ease::OutQuad, 0.4375f, 0.75f},
        {Ease::InOutQuad, 0.125f, 0.5f},
        {Ease::OutCubic, 0.5781f, 0.875f},
        {Ease::InOutCubic, 0.0625f, 0.5f},
        {Ease::OutQuart, 0.6836f, 0.9375f},
        {Ease::InQuint, 0.0010f, 0.0313f},
        {Ease::InExpo, 0.0055f, 0.0313f},
        {Ease::OutExpo, 0.8232f, 0.9688f},
        {Ease::InOutExpo, 0.0156f, 0.5f},
        {Ease::OutCircular, 0.6614f, 0.8660f},
        {Ease::InBack, -0.0641f, -0.0877f},
        {Ease::OutBack, 0.8174f, 1.0877f},
        {Ease::InOutBack, -0.0997f, 0.5f},
        {Ease::OutElastic, 0.9116f, 1.0156f},
        {Ease::OutBounce, 0.4727f, 0.7656f},
        {Ease::Smooth, 0.1563f, 0.5f},
        {Ease::Hold, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(nameOf(c.ease));
        EXPECT_NEAR(ease(c.ease, 0.25f), c.quarter, 0.0001f);
        EXPECT_NEAR(ease(c.ease, 0.5f), c.half, 0.0001f);
    }
    for (const auto& [name, value] : namesOf<Ease>().entries) {
        SCOPED_TRACE(name);
        // Compared without tolerance, because the formulas alone don't all give this: 2 to the
        // power of 10(t - 1) is still 1/1024 at 0.
        EXPECT_EQ(ease(static_cast<Ease>(value), 0), 0);
        EXPECT_EQ(ease(static_cast<Ease>(value), 1), 1);
    }
}

} // namespace
