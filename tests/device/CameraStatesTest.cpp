/*
 * Checks how touches, pinches and the wheel move the debug cameras. ViewportPointerCapture decides
 * whether a finger counts at all. The camera states take the hands, a target and the time passed
 * in Update, and place the camera. They remember the hands of the call before, so the order of the
 * updates matters: a first touch sets a starting point, and the next one moves something.
 */
#include "device/debug/CameraStates.h"

#include "engine/app/Engine.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

using eng::Vec2;
using eng::Vec3;

struct CameraStatesTest : testing::Test {
    CameraStatesTest() { eng::Camera::setWindowSize({600, 1200}); }
    Vec2 Around(float degrees) const // of the target, as the camera shows it now
    {
        const float angle = eng::toRadians(degrees);
        // A point on a circle of 100 pixels around the target's place on the screen, so a drag can
        // be given as an angle.
        return Vec2(Camera.worldToScreen(Target)) + Vec2(std::cos(angle), std::sin(angle)) * 100.f;
    }
    // Brings the angle into the range from -180 to 180: 340 degrees become -20.
    float Yaw() const { return std::remainder(Camera.object().angles().y, 360.f); }

    eng::Engine Engine{{}};
    eng::Camera& Camera = eng::create("Eye").add<eng::Camera>();
    const Vec3 Target{0, 0, 18};
};

TEST_F(CameraStatesTest, AFingerBelongsToThePartOfTheWindowWhereItBegan)
{
    constexpr eng::Rect Part{0, 100, 600, 1000}, Other{0, 0, 600, 1200};
    constexpr Vec2 Inside(300, 500), Outside(300, 50);
    struct Step {
        const char* Why;
        eng::Rect Surface;
        Vec2 Position;
        bool Held, Began, IsAccepted;
    };
    // One capture goes through all the steps, so what is expected of each depends on those before
    // it. A finger that was refused or has left stays refused until a new one begins, and so does
    // one that was held while the window changed.
    const Step steps[] = {
        {"it begins outside", Part, Outside, true, true, false},
        {"and comes in", Part, Inside, true, false, false},
        {"lifted", Part, Inside, false, false, false},
        {"a new one", Part, Inside, true, true, true},
        {"goes out", Part, Outside, true, false, false},
        {"and is back too late", Part, Inside, true, false, false},
        {"once more", Part, Inside, true, true, true},
        {"the window has changed", Other, Inside, true, false, false},
    };
    ViewportPointerCapture capture;
    for (const Step& step : steps)
        EXPECT_EQ(capture.Sample(step.Surface, step.Position, step.Held, step.Began), step.IsAccepted)
            << step.Why;
}

TEST_F(CameraStatesTest, ItTurnsAsTheFingerDoes)
{
    OrbitCameraState orbit;
    TopDownOrbitCameraState above;
    for (CameraState* state : {static_cast<CameraState*>(&orbit), static_cast<CameraState*>(&above)}) {
        // Without hands it looks straight ahead. The second state needs this too, as the first one
        // leaves the camera at -20 degrees.
        state->Update(Camera, {}, Target, 0.1f);
        EXPECT_NEAR(Yaw(), 0, 0.1);
        state->Update(Camera, {.Drag = Around(-170)}, Target, 0.1f);
        EXPECT_NEAR(Yaw(), 0, 0.1) << "a touch alone turns nothing";
        // From -170 to -130 degrees the finger goes 40 degrees round, and the camera turns by as
        // much.
        state->Update(Camera, {.Drag = Around(-130)}, Target, 0.1f);
        EXPECT_NEAR(Yaw(), 40, 0.1);
        // From -130 to 170 the short way is 60 degrees back across 180, not 300 forward: 40 - 60 =
        // -20.
        state->Update(Camera, {.Drag = Around(170)}, Target, 0.1f);
        EXPECT_NEAR(Yaw(), -20, 0.1) << "also across the line where a round ends";
    }
}

TEST_F(CameraStatesTest, TwoFingersAndTheWheelBringItCloser)
{
    struct Case {
        const char* Why;
        CameraHands Hands;
        float Distance;
    };
    // The cases build on each other. Half a pixel of pinch changes the distance by 3.6, and one
    // update changes it by 7.2 at most: 58.6 + 7.2 = 65.8, though the fingers moved by 99.5
    // pixels. After they were lifted, 300 is a new start and isn't compared with 100. One turn of
    // the wheel takes off 7.2 again.
    const Case cases[] = {
        {"they lie down", {.Pinch = 200}, 55},
        {"half a pixel closer to each other", {.Pinch = 199.5f}, 58.6f},
        {"no more than this at a time", {.Pinch = 100}, 65.8f},
        {"lifted and laid down anew", {}, 65.8f},
        {"the same", {.Pinch = 300}, 65.8f},
        {"a turn of the wheel", {.Wheel = 1}, 58.6f},
        {"as close as it gets", {.Wheel = 99}, 20},
    };
    TopDownOrbitCameraState above;
    for (const Case& c : cases) {
        above.Update(Camera, c.Hands, Target, 0.1f);
        EXPECT_NEAR(above.Distance(), c.Distance, 0.01f) << c.Why;
    }
    EXPECT_NEAR(Camera.object().angles().x, 20, 0.01) << "flat";
}

TEST_F(CameraStatesTest, APathIsFollowedBetweenItsPoints)
{
    TopDownMoveCameraState path({{0, 0, 0}, {0, 0, 10}, {4, 0, 20}});
    EXPECT_EQ(path.PlaceAt(-1), Vec3(0));
    // Places are counted in points: 1.25 is a quarter of the way from the second point to the
    // third. Before the first and after the last, the path stands still at its end.
    EXPECT_EQ(path.PlaceAt(1.25f), Vec3(1, 0, 12.5f));
    EXPECT_EQ(path.PlaceAt(9), Vec3(4, 0, 20));
    // The first update only notes where the finger is, and the second moves it by 600 of the
    // window's 1200 pixels. No time passes in either, so the camera gets its second to follow in
    // the update after the loop.
    for (const float y : {900.f, 300.f}) // half a screen down: 1.5 points on
        path.Update(Camera, {.Drag = Vec2(300, y)}, Target, 0);
    path.Update(Camera, {}, Target, 1);
    const Vec3 from = Camera.object().position();
    EXPECT_NEAR(from.x, 2, 0.01);
    // The place at 1.5 is (2, 0, 15), and the camera stands 50 behind it.
    EXPECT_NEAR(from.z, 15 - 50, 0.01);
}

TEST_F(CameraStatesTest, OneThatGoesBesideKeepsItsTargetAtTheSameHeight)
{
    SideScrollCameraState side({350, 2200, 0, 1000, 1250});
    Camera.setPixelRect({0, 0, 600, 1200});
    side.Update(Camera, {}, {10, 5, 0}, 0.1f);
    EXPECT_EQ(Camera.object().position(), Vec3(360, 5, -2200));
    const Vec3 way = Camera.object().forward();
    // The target lies 2200 in front of the camera, so this is how far above or below the target's
    // height the camera looks there. 0.5 is the width of the view over its height, 600 / 1200:
    // 1000 - 1250 = -250.
    EXPECT_NEAR(way.y / way.z * 2200, -250, 0.1) << "half of 1000 / 0.5, less 1250";
}

} // namespace
} // namespace Corvane
