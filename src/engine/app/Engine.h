#pragma once

#include "engine/app/App.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/motion/Motion.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Routine.h"
#include "engine/tasks/Time.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "engine/ui/Canvases.h"
#include "engine/web/Web.h"

namespace eng {

struct EngineOptions {
    int64_t utcTicks = 0; // the date at the start, in 100 ns since the year 1; seeds the shared chance too
    FileOptions files{};
    AssetReading assetReading = AssetReading::AtNextStep;
    Reach reach = Reach::Nowhere;
    std::string program{}; // as it calls itself to servers
};

/// The whole engine. It moves by `advance` alone: the window's loop feeds real time, tests feed steps as fast
/// as they can, and two runs with the same input agree to the bit. One exists at a time.
class Engine {
public:
    explicit Engine(const EngineOptions& options);
    ~Engine();

    /// One frame, `step` seconds after the last.
    void advance(double step);
    /// Called in each frame once all has its place; without it nothing is drawn.
    void setDrawing(std::function<void()> draw) { m_draw = std::move(draw); }

private:
    Time m_time;
    Files m_files;
    Web m_web;
    Assets m_assets;
    Preferences m_preferences;
    Texts m_texts;
    Input m_input;
    Audio m_audio;
    App m_app;
    Canvases m_canvases;
    Colliders m_colliders; // outlives the scenes, whose colliders sign off
    Scenes m_scenes;
    FrameWaits m_waits;
    Routines m_routines;
    Motion m_motion;
    std::function<void()> m_draw;
};

} // namespace eng
