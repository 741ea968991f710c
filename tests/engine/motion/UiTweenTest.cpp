/*
 * Checks that tweens of alpha, colour, fill, size and position reach a canvas's elements and stop
 * exactly on their targets.
 */
#include "engine/ui/Tweens.h"

#include "engine/ui/UiTest.h"

namespace {

using namespace eng;

struct UiTweenTest : UiTest { };

TEST_F(UiTweenTest, MovesWhatCanvasesShow)
{
    auto& image = element<Image>(canvas.object(), {0, 0, 100, 40});
    auto& group = image.object().add<Group>();
    tween::alpha(group, 0.5f, 0.04);
    tween::colour(image, Colour{0, 1, 0, 1}, 0.04);
    tween::fill(image, 0.25f, 0.04);
    tween::size(image.rectangle(), {300, 60}, 0.04);
    tween::position(image.rectangle(), {7, 8}, 0.04);
    frame();
    // One frame must leave the 0.04 tweens unfinished and the second must complete them, which
    // makes exact comparison possible below.
    EXPECT_GT(group.alpha(), 0.5f);
    frame();
    EXPECT_EQ(group.alpha(), 0.5f);
    EXPECT_EQ(image.colour(), (Colour{0, 1, 0, 1}));
    EXPECT_EQ(image.fillAmount(), 0.25f);
    EXPECT_EQ(image.rectangle().size(), Vec2(300, 60));
    EXPECT_EQ(image.rectangle().position(), Vec2(7, 8));
}

} // namespace
