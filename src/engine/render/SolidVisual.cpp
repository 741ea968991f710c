/*
 * Keeps a list of the enabled visuals, where each one's stored index lets it leave without a
 * search.
 */
#include "engine/render/SolidVisual.h"

namespace eng {

namespace {

std::vector<SolidVisual*> s_running;

} // namespace

std::span<SolidVisual* const> SolidVisual::running()
{
    return s_running;
}

void SolidVisual::enabled()
{
    m_place = s_running.size();
    s_running.push_back(this);
}

void SolidVisual::disabled()
{
    // The last entry fills the gap, so order isn't kept.
    s_running[m_place] = s_running.back();
    s_running[m_place]->m_place = m_place;
    s_running.pop_back();
}

} // namespace eng
