/*
 * Draws the flat visuals that a camera sees, and the canvases among them, in one walk from low to
 * high order. The visuals are collected and sorted once; then each canvas first lets out the
 * visuals up to its own order and is drawn over them, and the rest follow at the end. As the walk
 * never goes back, the canvases must come in ascending order.
 */
#include "engine/render/FlatPainter.h"

#include "engine/render/Camera.h"

#include <epoxy/gl.h>

namespace eng {

void FlatPainter::collect(const Camera& camera, const FlatView& view)
{
    m_items.clear();
    for (FlatVisual* visual : FlatVisual::running())
        if (camera.layers().contains(visual->object().layer()) && visual->colour().a > 0
            && !visual->isInCanvas())
            m_items.push_back({visual->order(), glm::dot(visual->object().position(), view.ahead), visual});
    // The negated distance puts the farther one first: at equal order, 9 comes before 5. The id
    // settles ties, as std::sort may otherwise swap equals from frame to frame, which would
    // flicker.
    std::sort(m_items.begin(), m_items.end(), [](const Item& a, const Item& b) {
        return std::tuple(a.order, -a.distance, a.visual->id())
            < std::tuple(b.order, -b.distance, b.visual->id());
    });
}

size_t FlatPainter::drawItems(
    size_t first, int order, const FlatView& view, const Mat4& toFrame, uint64_t frame)
{
    size_t next = first;
    while (next < m_items.size() && m_items[next].order <= order)
        ++next;
    if (next == first)
        return next;
    // Lists are taken up again from the front, as draw resets m_usedLists; one is added only when
    // a frame has more batches than any before.
    if (m_usedLists == m_lists.size())
        m_lists.emplace_back();
    PaintList& list = m_lists[m_usedLists++];
    list.clear();
    for (size_t i = first; i < next; ++i) {
        const size_t before = list.indices.size();
        m_items[i].visual->paint(list, view);
        // Only a visual that added indices counts as seen in this frame.
        if (list.indices.size() > before)
            m_items[i].visual->m_lastSeen = frame;
    }
    glEnable(GL_DEPTH_TEST);
    PaintPart whole;
    whole.list = &list;
    m_painter.draw(whole, toFrame);
    glDisable(GL_DEPTH_TEST);
    return next;
}

void FlatPainter::draw(const Camera& camera, std::span<const PaintPart> canvases, uint64_t frame)
{
    const Object& eye = camera.object();
    const FlatView view{eye.right(), eye.up(), eye.forward()};
    const Mat4 toFrame = camera.matrix();
    collect(camera, view);
    m_usedLists = 0;
    // Flat things write no depth, so that sorting alone decides which covers which. The mask must
    // be on again afterwards, since clearing the depth buffer obeys it too.
    glDepthMask(GL_FALSE);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_DEPTH_TEST);
    size_t next = 0;
    for (const PaintPart& canvas : canvases) {
        if (canvas.camera && canvas.camera != &camera)
            continue;
        next = drawItems(next, canvas.order, view, toFrame, frame);
        m_painter.draw(canvas, toFrame);
    }
    drawItems(next, std::numeric_limits<int>::max(), view, toFrame, frame);
    glDepthMask(GL_TRUE);
}

} // namespace eng
