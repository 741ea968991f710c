#pragma once

#include "engine/render/FlatVisual.h"
#include "engine/render/PaintPainter.h"

namespace eng {

/// Draws what is flat on the field, and the canvases that stand there. A canvas covers whatever has no higher
/// order.
class FlatPainter {
public:
    explicit FlatPainter(PaintPainter& painter)
        : m_painter(painter)
    {
    }

    void draw(const Camera& camera, std::span<const PaintPart> canvases, uint64_t frame);

private:
    struct Item {
        int order;
        float distance;
        FlatVisual* visual;
    };
    void collect(const Camera& camera, const FlatView& view);
    /// Draws the items from `first` on that don't lie above `order`; answers the next one.
    size_t drawItems(size_t first, int order, const FlatView& view, const Mat4& toFrame, uint64_t frame);

    PaintPainter& m_painter;
    std::vector<Item> m_items;
    std::vector<PaintList> m_lists; // kept for the next frame
    size_t m_usedLists = 0;
};

} // namespace eng
