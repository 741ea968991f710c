#include "engine/app/Engine.h"

namespace eng {

Engine::Engine(const EngineOptions& options)
    : m_time(options.utcTicks)
{
}

Engine::~Engine() { m_waits.cancelAll(); } // while all that the tasks may touch still stands

void Engine::advance(double step)
{
    m_time.advance(step);
    m_input.advance();
    m_waits.reach(FramePoint::Early);
    m_scenes.update();
    m_waits.reach(FramePoint::Update);
    m_routines.step();
    m_scenes.lateUpdate();
    m_waits.reach(FramePoint::Late);
    m_scenes.removeDestroyed();
    m_waits.reach(FramePoint::End);
    m_routines.endFrame();
}

} // namespace eng
