#include "engine/app/Engine.h"

#include "engine/data/Random.h"
#include "engine/render/ParticleEffect.h"
#include "engine/tasks/PerEngine.h"

namespace eng {

namespace {

int s_Engines = 0;

} // namespace

int engineNumber()
{
    return s_Engines;
}

Engine::Engine(const EngineOptions& options)
    : m_time(options.utcTicks)
    , m_files(options.files)
    , m_web(options.reach)
    , m_assets(options.assetReading)
    , m_preferences(m_files.data())
    , m_texts(m_files.assets(), m_preferences)
{
    ++s_Engines;
    sharedRandom().seed(static_cast<uint32_t>(options.utcTicks ^ options.utcTicks >> 32));
}

Engine::~Engine()
{
    // While all that the tasks may touch still stands.
    m_files.end();
    m_web.cancelAll();
    m_assets.end();
    m_motion.cancelWaits();
    m_waits.cancelAll();
    m_app.ending.tell();
    m_web.cancelAll(); // what was asked for at the very end
}

void Engine::advance(double step)
{
    m_time.advance(step);
    m_files.advance();
    m_web.advance();
    m_audio.advance();
    m_assets.finishLoads();
    m_input.advance();
    m_waits.reach(FramePoint::Early);
    m_scenes.update();
    m_waits.reach(FramePoint::Update);
    m_routines.step();
    m_motion.advance();
    m_scenes.lateUpdate();
    m_waits.reach(FramePoint::Late);
    m_motion.applyPoses();
    m_scenes.removeDestroyed();
    m_assets.freeReleased();
    ParticleEffect::advanceAll(m_time.frameTime());
    m_canvases.layout();
    if (m_draw)
        m_draw();
    m_waits.reach(FramePoint::End);
    m_routines.endFrame();
}

} // namespace eng
