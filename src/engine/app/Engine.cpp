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
    , m_web(options.reach, options.program)
    , m_assets(options.assetReading)
    , m_preferences(m_files.data())
    , m_texts(m_files.assets(), m_preferences)
{
    ++s_Engines;
    for (Generator* random : {&sharedRandom(), &visualRandom()})
        random->seed(static_cast<uint32_t>(options.utcTicks ^ options.utcTicks >> 32));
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
    // The steps of a frame, as other comments number them.
    m_time.advance(step); // 1: what has come from outside
    m_files.advance();
    m_web.advance();
    m_audio.advance();
    m_input.advance();
    m_assets.finishLoads(); // 2: who waits for assets goes on
    m_waits.reach(FramePoint::Early);
    m_scenes.update(); // 3
    m_waits.reach(FramePoint::Update); // 4: who waits for a frame, a time or a condition goes on
    m_routines.step(); // 5
    m_motion.advance(); // 6
    m_scenes.lateUpdate(); // 7
    m_waits.reach(FramePoint::Late);
    m_motion.applyPoses();
    m_scenes.removeDestroyed(); // 8
    m_assets.freeReleased();
    ParticleEffect::advanceAll(m_time.frameTime());
    m_canvases.layout(); // 9
    if (m_draw) // 10
        m_draw();
    m_waits.reach(FramePoint::End); // 11
    m_routines.endFrame();
}

} // namespace eng
