/*
 * Keeps the list of running flat visuals and turns convex polygons into triangles for those that
 * paint. Each visual remembers its place in the list, so that it can leave without a search; the
 * list therefore has no lasting order.
 */
#include "engine/render/FlatVisual.h"

namespace eng {

namespace {

std::vector<FlatVisual*> s_running;

} // namespace

std::span<FlatVisual* const> FlatVisual::running()
{
    return s_running;
}

bool FlatVisual::isInCanvas() const
{
    for (const Object* above = &object(); above; above = above->parent())
        if (above->placer()) // only canvases place their objects
            return true;
    return false;
}

void FlatVisual::enabled()
{
    m_place = s_running.size();
    s_running.push_back(this);
}

void FlatVisual::disabled()
{
    // The last one fills the gap and learns its new place: A, B, C without A becomes C, B.
    s_running[m_place] = s_running.back();
    s_running[m_place]->m_place = m_place;
    s_running.pop_back();
}

void FlatVisual::addPolygon(PaintList& list, std::span<const PaintVertex> corners,
    const std::shared_ptr<const Texture>& texture) const
{
    static std::vector<uint32_t> fan; // kept, so that painting allocates nothing
    // Every polygon uses the same fan, so it only grows: five corners need 0 1 2, 0 2 3, 0 3 4.
    // Fewer than two corners would make the unsigned count below wrap around.
    for (auto next = static_cast<uint32_t>(fan.size() / 3); next + 2 < corners.size(); ++next)
        fan.insert(fan.end(), {0, next + 1, next + 2});
    const std::shared_ptr<const Material> material
        = materials().empty() ? nullptr : materials().front().share();
    list.add(corners, {fan.data(), (corners.size() - 2) * 3}, texture, material, {});
}

} // namespace eng
