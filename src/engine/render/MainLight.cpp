/*
 * Keeps the running lights in the order in which they were enabled. When the last one is disabled,
 * the one before it counts again.
 */
#include "engine/render/MainLight.h"

namespace eng {

namespace {

std::vector<MainLight*> s_running;

} // namespace

void MainLight::setFog(float start, float end)
{
    m_fogStart = start;
    m_fogEnd = end;
}

const MainLight* MainLight::running()
{
    return s_running.empty() ? nullptr : s_running.back();
}

void MainLight::enabled()
{
    s_running.push_back(this);
}

void MainLight::disabled()
{
    std::erase(s_running, this);
}

} // namespace eng
