/*
 * Drives a zoomable map with fed touches, taps and wheel steps and checks its scale, its position
 * and the point under the fingers. `MapAt` turns a window's pixel into a place on the map, so a
 * test can tell whether that place stayed put during a zoom. Zooming takes several frames, which
 * is why tests call `Settle` before they measure.
 */
#include "ui/scrolling/ZoomableScrollRect.h"

#include "engine/ui/UiTest.h"

namespace Corvane {
namespace {

using enum eng::PointerEvent::Phase;

/// A map of 2000 x 2000 behind a view of 1000 x 1000; a window's pixel is two canvas units.
struct ZoomTest : UiTest {
    eng::Image& view = element<eng::Image>(canvas.object(), {0, 0, 1000, 1000});
    eng::Rectangle& map = eng::createElement("map", view.object());
    ZoomableScrollRect& zoom = view.object().add<ZoomableScrollRect>();

    ZoomTest()
    {
        map.setSize(eng::Vec2(2000));
        zoom.setContent(&map);
        zoom.setAxes(true, true);
        zoom.setBounds(eng::ScrollBounds::Clamped);
        frame();
    }
    void Settle()
    {
        for (int i = 0; i < 60; ++i)
            frame();
    }
    // The map's origin is its middle, so its coordinates run from -1000 to 1000 at any scale.
    eng::Vec2 MapAt(eng::Vec2 pixel) const { return *map.toLocal(pixel); }
};

TEST_F(ZoomTest, TwoFingersZoomWhatLiesBetweenThem)
{
    const eng::Vec2 middle(200, 250), before = MapAt(middle);
    feed(Down, {150, 250}, 1);
    feed(Down, {250, 250}, 2);
    // The fingers go from 100 to 150 pixels apart, which gives 1.5, and their middle stays at 200,
    // 250.
    feed(Move, {125, 250}, 1);
    feed(Move, {275, 250}, 2);
    Settle();
    EXPECT_NEAR(map.object().localScale().x, 1.5f, 0.01f);
    EXPECT_NEAR(glm::distance(MapAt(middle), before), 0, 2);

    feed(Up, {275, 250}, 2);
    const eng::Vec2 place = map.position();
    feed(Move, {25, 250}, 1); // the finger that is left doesn't tear the map away
    EXPECT_EQ(map.position(), place);
    feed(Up, {25, 250}, 1);

    feed(Down, {150, 250}, 1);
    feed(Down, {160, 250}, 2);
    // From 10 to 340 pixels would be 34 times the scale.
    feed(Move, {490, 250}, 2);
    Settle();
    EXPECT_NEAR(map.object().localScale().x, 2, 0.01f) << "its limit";
}

TEST_F(ZoomTest, AFingerThatHoldsSomethingElseZoomsNothing)
{
    // The view ends at pixel 500, so this finger isn't on it, and the two that follow must not
    // count as a pair.
    feed(Down, {530, 900}, 1); // beside the map
    feed(Down, {150, 250}, 2);
    feed(Down, {250, 250}, 3);
    feed(Move, {400, 250}, 3);
    Settle();
    EXPECT_EQ(map.object().localScale().x, 1);
}

TEST_F(ZoomTest, OneFingerZoomsRightAfterATapAndMovesOtherwise)
{
    feed(Down, {250, 250});
    // 50 pixels to the left are 100 canvas units.
    feed(Move, {200, 250});
    EXPECT_EQ(map.position(), eng::Vec2(-100, 0));
    Settle();
    feed(Up, {200, 250});

    // The tap may lie elsewhere: the drag that zooms starts 150 pixels away from it.
    tap({250, 400});
    feed(Down, {250, 250});
    feed(Move, {250, 150});
    Settle();
    // The drag of 100 pixels is 200 units, so 0.2 times 2.5 adds 0.5 to the scale of 1.
    EXPECT_NEAR(zoom.Zoom(), 1.5f, 0.01f) << "200 of 1000 down, times 2.5";
    EXPECT_NEAR(map.object().localScale().x, 1.5f, 0.01f);
    feed(Up, {250, 150});

    tap({250, 250});
    Settle(); // too long
    feed(Down, {250, 250});
    feed(Move, {250, 150});
    EXPECT_NEAR(zoom.Zoom(), 1.5f, 0.01f);
}

TEST_F(ZoomTest, TwoTapsZoomInAndTwoMoreBack)
{
    const eng::Vec2 spot(300, 200), before = MapAt(spot);
    for (const float zoomed : {1.7f, 0.85f}) { // the default is 0.85
        tap(spot);
        // The first tap alone must not zoom yet. The second pair returns to the default, not to
        // the scale of 1 that the test began with.
        EXPECT_NE(zoom.Zoom(), zoomed);
        tap(spot);
        Settle();
        EXPECT_NEAR(map.object().localScale().x, zoomed, 0.01f);
        EXPECT_NEAR(glm::distance(MapAt(spot), before), 0, 3);
    }
}

TEST_F(ZoomTest, TheWheelStaysWithinTheLimitsAndTheMapInItsBounds)
{
    for (const float step : {30.f, -30.f}) {
        for (int i = 0; i < 5; ++i)
            eng::Input::current().feed({Scroll, 0, {10, 10}, {0, step / 10}, 0});
        Settle();
        EXPECT_NEAR(map.object().localScale().x, step > 0 ? 2 : 0.5f, 0.01f);
        // At 0.5 the map is exactly as wide as the view, so pixel 0 has to lie on its left edge at
        // -1000.
        EXPECT_LE(MapAt({0, 0}).x, step > 0 ? 1000 : -990);
        EXPECT_GE(MapAt({0, 0}).x, -1000.5f);
    }
}

TEST_F(ZoomTest, BringsAnElementIntoTheMiddle)
{
    eng::Image& place = element<eng::Image>(map.object(), {400, 900, 200, 200}); // its middle is at 500, 1000
    zoom.setNormalisedPosition(zoom.positionCentredOn(place.rectangle()));
    // Pixel 250 is the middle of the view, and 500, 1000 on the map is -500, 0 from its middle.
    EXPECT_NEAR(glm::distance(MapAt({250, 250}), eng::Vec2(-500, 0)), 0, 0.1f);
    // Asking again from the new place gives the same answer, so the result doesn't depend on where
    // the map was.
    EXPECT_EQ(zoom.positionCentredOn(place.rectangle()), zoom.normalisedPosition());
}

} // namespace
} // namespace Corvane
