#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/PictureMerger.h"

#include <memory>

namespace eng {

struct FlatView;

/// A run of a canvas' commands and hit areas, between two things that are drawn among its elements.
struct CanvasRun : PaintPart {
    const Canvas* canvas = nullptr;
    uint32_t firstHit = 0, endHit = 0;
    bool takesPointers = true;
    size_t place = 0; // among those of the same order
};

/// Puts the pictures of all canvases in their drawing order, anew for every frame: what only moves or fades
/// needs no new picture.
class CanvasStack {
public:
    void arrange(std::span<Canvas* const> canvases);
    void forget(const Canvas& canvas); // its picture goes with it

    /// The lowest first.
    std::span<const CanvasRun> runs(CanvasSpace space) const { return m_runs[static_cast<size_t>(space)]; }
    std::span<const PaintPart> inWorld() const { return m_inWorld; }
    std::span<const PaintPart> overlays() const { return m_overlays; }

private:
    struct Root {
        Canvas* canvas;
        CanvasRun around;
    };
    void add(Canvas& canvas, CanvasRun run, int order);
    void addInset(const Canvas::Inset& inset, CanvasRun& run);
    void addVisual(const FlatVisual& visual, CanvasRun around, const CanvasRun& run);
    void push(CanvasRun run);
    void list();

    std::vector<CanvasRun> m_runs[3]; // by CanvasSpace
    std::vector<PaintPart> m_inWorld, m_overlays;
    PictureMerger m_merger;
    std::vector<Root> m_roots;
    std::vector<std::unique_ptr<PaintList>> m_visualPictures; // kept for the next frame
    size_t m_usedPictures = 0;
};

} // namespace eng
