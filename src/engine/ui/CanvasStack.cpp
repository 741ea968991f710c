/*
 * Turns the recorded pictures of the canvases into runs in drawing order. Starting from the root
 * canvases, it cuts a canvas' commands and hit areas wherever an inset lies between them, and
 * hands alpha, clip and the pointer switch down to that inset. The runs are then sorted within
 * their space and copied into the two lists for drawing, those of the world by way of the merger.
 * Runs refer to commands and hit areas by index, so pictures have to be recorded before they are
 * arranged.
 */
#include "engine/ui/CanvasStack.h"

#include "engine/base/Log.h"
#include "engine/base/RectOverlap.h"
#include "engine/render/FlatVisual.h"
#include "engine/ui/Group.h"
#include "engine/ui/Recorder.h"

namespace eng {

void CanvasStack::arrange(std::span<Canvas* const> canvases)
{
    for (auto& runs : m_runs)
        runs.clear();
    m_usedPictures = 0;
    m_roots.clear();
    for (Canvas* canvas : canvases)
        if (!canvas->isNested())
            m_roots.push_back({canvas, {}});
    // By index and with a copy of the entry, because `add` may append to m_roots and move its
    // elements.
    for (size_t i = 0; i < m_roots.size(); ++i) { // nested canvases with an order of their own join the list
        const Root root = m_roots[i];
        add(*root.canvas, root.around, root.canvas->order());
    }
    // `place` is the index at which a run was pushed, so runs of equal order stay in tree order
    // although std::sort isn't stable.
    const auto isBelow = [](const CanvasRun& a, const CanvasRun& b) {
        return a.order != b.order ? a.order < b.order : a.place < b.place;
    };
    for (auto& runs : m_runs)
        if (!std::is_sorted(runs.begin(), runs.end(), isBelow))
            std::sort(runs.begin(), runs.end(), isBelow);
    list();
}

void CanvasStack::list()
{
    m_merger.clear();
    m_inWorld.clear();
    for (const CanvasRun& run : runs(CanvasSpace::World))
        m_merger.add(run, m_inWorld);
    m_inWorld.insert(m_inWorld.end(), runs(CanvasSpace::Camera).begin(), runs(CanvasSpace::Camera).end());
    m_overlays.assign(runs(CanvasSpace::Overlay).begin(), runs(CanvasSpace::Overlay).end());
}

void CanvasStack::forget(const Canvas& canvas)
{
    // m_runs still name the canvas until the next `arrange`, which hit tests make before they read
    // them.
    const auto isGone = [&](const PaintPart& part) { return part.list == &canvas.picture(); };
    std::erase_if(m_inWorld, isGone);
    std::erase_if(m_overlays, isGone);
}

void CanvasStack::push(CanvasRun run)
{
    auto& runs = m_runs[static_cast<size_t>(run.canvas->space())];
    run.place = runs.size();
    runs.push_back(std::move(run));
}

void CanvasStack::add(Canvas& canvas, CanvasRun run, int order)
{
    run.canvas = &canvas;
    run.list = &canvas.m_picture;
    run.camera = canvas.space() == CanvasSpace::Camera ? canvas.camera() : nullptr;
    run.order = order;
    run.matrix = canvas.object().worldMatrix();
    run.takesPointers &= canvas.takesPointers();
    if (const Group* group = canvas.object().get<Group>(); group && group->isRunning()) {
        run.alpha *= group->alpha();
        run.takesPointers &= group->takesPointers();
    }
    for (const Canvas::Inset& inset : canvas.m_insets)
        addInset(inset, run);
    // What is left above the last inset. With 10 commands and an inset after 4, the canvas gives
    // the runs 0 to 4 and 4 to 10, with the inset pushed between them.
    run.endCommand = static_cast<uint32_t>(canvas.m_picture.commands.size());
    run.endHit = static_cast<uint32_t>(canvas.m_hits.size());
    push(run);
}

void CanvasStack::addInset(const Canvas::Inset& inset, CanvasRun& run)
{
    Canvas* canvas = inset.canvas.get();
    const FlatVisual* visual = inset.visual.get();
    if (!(canvas && canvas->isRunning()) && !(visual && visual->isRunning()))
        return;
    // Visuals paint themselves in the world's units.
    const Mat4 inwards = canvas ? glm::inverse(canvas->object().worldMatrix()) * run.matrix : run.matrix;
    CanvasRun around;
    around.alpha = run.alpha * inset.alpha;
    around.takesPointers = run.takesPointers && inset.takesPointers;
    if (run.clip)
        around.clip = boundsOf(*run.clip, inwards);
    if (inset.clip) {
        const Rect clip = boundsOf(*inset.clip, inwards);
        around.clip = around.clip ? overlap(*around.clip, clip) : clip;
    }
    // Queued for the loop in `arrange` with the alpha and clip it has here. The current run isn't
    // cut, as nothing is drawn at this spot.
    if (canvas && canvas->ordersItself()) {
        m_roots.push_back({canvas, around});
        return;
    }

    run.endCommand = inset.command;
    run.endHit = inset.hit;
    // Two insets after the same command leave nothing between them, so no empty run is pushed.
    if (run.endCommand > run.firstCommand || run.endHit > run.firstHit)
        push(run);
    run.firstCommand = run.endCommand; // it goes on above the inset
    run.firstHit = run.endHit;
    if (visual)
        addVisual(*visual, around, run);
    else
        add(*canvas, around, run.order);
}

void CanvasStack::addVisual(const FlatVisual& visual, CanvasRun around, const CanvasRun& run)
{
    // Runs point at these pictures; each has its own allocation, so they stay in place when the
    // vector grows.
    if (m_usedPictures == m_visualPictures.size())
        m_visualPictures.push_back(std::make_unique<PaintList>());
    PaintList& picture = *m_visualPictures[m_usedPictures++];
    picture.clear();
    FlatView view;
    if (const Camera* camera = run.canvas->camera())
        view = {camera->object().right(), camera->object().up(), camera->object().forward()};
    guard(&visual, [&] { visual.paint(picture, view); });
    around.canvas = run.canvas;
    around.list = &picture;
    around.camera = run.camera;
    around.order = run.order;
    push(around);
}

} // namespace eng
