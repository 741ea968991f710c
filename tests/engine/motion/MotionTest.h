#pragma once

#include "engine/motion/Motion.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Time.h"
#include "engine/tasks/Wait.h"

#include <gtest/gtest.h>

/// The parts of the engine that movements need, a tenth of a second a frame.
struct MotionTest : testing::Test {
    eng::Time time{0};
    eng::Scenes scenes;
    eng::FrameWaits waits;
    eng::Motion motion;

    void frame(double step = 0.1)
    {
        time.advance(step);
        scenes.update();
        motion.advance();
        scenes.lateUpdate();
        waits.reach(eng::FramePoint::Late);
        motion.applyPoses();
        scenes.removeDestroyed();
    }
    void frames(int count)
    {
        for (int i = 0; i < count; ++i)
            frame();
    }
};
