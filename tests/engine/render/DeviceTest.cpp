/*
 * Draws empty frames before and after resizing the window through SDL, and expects the picture to
 * take the new size with the very next frame.
 */
#include "engine/render/Device.h"

#include "engine/data/Files.h"

#include <gtest/gtest.h>

#include <SDL.h>

namespace {

using namespace eng;

TEST(Device, FramesFollowTheWindow)
{
    Files files{{}};
    Device device({"Bastionfall", {120, 200}});
    device.beginFrame();
    device.endFrame();
    device.present();
    EXPECT_EQ(device.picture().size, Int2(120, 200));
    SDL_SetWindowSize(device.window(), 90, 150);
    device.beginFrame();
    device.endFrame();
    device.present();
    EXPECT_EQ(device.picture().size, Int2(90, 150));
}

} // namespace
