/*
 * Captures one camera into a float picture whose size is independent of the window's, then checks
 * its pixels and the files written from it. Both tests share capture(), which builds the scene and
 * verifies that camera and window keep their settings.
 */
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Renderer.h"

#include <gtest/gtest.h>

namespace eng {
namespace {

/// A white band across the middle of the view, over nothing.
struct CaptureTest : testing::Test {
    Files files{{}};
    Scenes scenes;
    Device device{{"", {60, 90}}};
    Renderer renderer{device};

    FloatPicture capture()
    {
        scenes.setActive(scenes.open("Field"));
        Camera& camera = create("Camera").add<Camera>();
        camera.setSize(1);
        // Red would show up in the picture if the capture used the camera's own background;
        // instead the uncovered pixels must have alpha 0.
        camera.setClearColour(rgb(0xFF0000));
        auto& band = create("Band").add<LineRenderer>();
        band.setEnds({-9, 0, 5}, {9, 0, 5});
        // The view is 2 units high on 32 rows, so the band fills the middle 16: row 16 is inside
        // it and row 2 outside.
        band.setWidth(1);
        const FloatPicture picture = renderer.capture(camera, {64, 32});
        EXPECT_EQ(camera.clearColour(), rgb(0xFF0000));
        EXPECT_EQ(Camera::windowSize(), Int2(60, 90));
        return picture;
    }
};

TEST_F(CaptureTest, ShowsOneCameraAtAnySizeOverNothing)
{
    const FloatPicture picture = capture();
    ASSERT_EQ(picture.size, Int2(64, 32));
    const Picture rounded = picture.rounded();
    EXPECT_EQ(rounded.at(32, 16).toText(), "#FFFFFFFF");
    EXPECT_EQ(rounded.at(32, 2).a, 0);
    renderer.draw({}, {});
    EXPECT_EQ(device.picture().size, Int2(60, 90)) << "the window's frames go on as before";
}

TEST_F(CaptureTest, WritesWhatOtherProgramsRead)
{
    const FloatPicture picture = capture();
    struct Case {
        const char* what;
        std::vector<uint8_t> file;
        std::vector<uint8_t> begin;
        size_t least; // bytes
    };
    const Case cases[] = {
        {"JPEG", writeJpeg(picture.rounded(), 100), {0xFF, 0xD8, 0xFF}, 300},
        {"TGA: 64 x 32 pixels of 4 bytes", writeTga(picture.rounded()), {0, 0, 2}, 18 + 64 * 32 * 4},
        {"EXR: 4 floats a pixel", writeExr(picture), {0x76, 0x2F, 0x31, 0x01, 2, 0, 0, 0}, 64 * 32 * 16},
    };
    for (const Case& c : cases) {
        // Must stop the test on a short file, because the comparison below reads as many bytes as
        // the expected beginning has.
        ASSERT_GE(c.file.size(), c.least) << c.what;
        EXPECT_TRUE(std::equal(c.begin.begin(), c.begin.end(), c.file.begin())) << c.what;
    }
}

} // namespace
} // namespace eng
