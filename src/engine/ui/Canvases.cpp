/*
 * Takes all running canvases through layout, resize hooks and new pictures in each frame, and
 * finds the elements under a point. Canvases add and remove themselves through `join` and `leave`.
 * Hit tests bring the pictures and the stack up to date first, then go through the runs from the
 * top down, so they see the same order as the drawing.
 */
#include "engine/ui/Canvases.h"

#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Projection.h"
#include "engine/ui/Recorder.h"

namespace eng {

Canvases::Canvases()
    : m_pointers(*this)
{
}

Canvases::~Canvases() = default;

void Canvases::join(Canvas& canvas)
{
    m_canvases.push_back(&canvas);
}

void Canvases::leave(Canvas& canvas)
{
    std::erase(m_canvases, &canvas);
    m_stack.forget(canvas);
}

void Canvases::setScreen(const std::optional<Rect>& pixels)
{
    m_screen = pixels;
    fitViews();
}

Rect Canvases::screen() const
{
    const Vec2 window(Camera::windowSize());
    return m_screen.value_or(Rect{0, 0, window.x, window.y});
}

void Canvases::fitViews()
{
    for (Canvas* canvas : m_canvases)
        canvas->fitView();
}

void Canvases::layout()
{
    // Views come first, since layout depends on their size. The second round takes in what the
    // hooks and the listeners of `beforeDraw` have changed; there is no third. Pictures come last
    // because they show the final places.
    fitViews();
    layoutWaiting();
    tellResized();
    beforeDraw.tell();
    layoutWaiting();
    tellResized();
    refreshPictures();
    m_pointers.endFrame();
}

// --- resized hooks

void Canvases::tellResized()
{
    for (size_t i = 0; i < m_canvases.size(); ++i) // hooks may add canvases
        if (std::exchange(m_canvases[i]->m_sizesAreOld, false))
            findResized(m_canvases[i]->object());
    // m_resized gets the emptied spare, so a hook that leads to another round doesn't alter the
    // list being walked. An earlier hook may also have destroyed a later rectangle, hence the
    // check in the loop.
    std::vector<Handle<Rectangle>> resized = std::exchange(m_resized, std::move(m_spare));
    for (const Handle<Rectangle>& rectangle : resized)
        if (rectangle.exists())
            Scenes::current().tellResized(rectangle->object());
    resized.clear();
    m_spare = std::move(resized);
}

void Canvases::findResized(Object& object)
{
    // Skips everything below as well. The told size stays as it was, so a rectangle that is
    // switched on again is compared with the last size its hooks heard of.
    if (!object.isActive())
        return;
    if (Rectangle* rectangle = Rectangle::of(object)) {
        const Vec2 size = rectangle->size();
        if (rectangle->m_toldSize != size) {
            // Noted at once, so that the same size isn't listed twice: from 100 by 50 to 120 by 50
            // gives one entry, and the next search none.
            rectangle->m_toldSize = size;
            m_resized.push_back(rectangle);
        }
    }
    for (Object* child : object.children())
        findResized(*child);
}

// --- pictures

void Canvases::refreshPictures()
{
    for (Canvas* canvas : m_canvases)
        if (canvas->m_pictureIsOld)
            canvas->record();
    // After recording, because the runs take over the numbers of commands and hit areas.
    m_stack.arrange(m_canvases);
}

// --- pointers

namespace {

bool isRefused(const Graphic& element, Vec2 screenPoint, const Camera* camera)
{
    // Filters on the element itself count too, and a single refusal is enough.
    for (const Object* object = &element.object(); object; object = object->parent())
        for (Component* component : object->components())
            if (const auto* filter = component->isRunning() ? as<PointerFilter>(component) : nullptr)
                if (!filter->takes(screenPoint, camera))
                    return true;
    return false;
}

bool isInside(const Graphic& element, Vec2 screenPoint, const Camera* camera)
{
    const Vec4 more = element.pointerPadding();
    const Rect area = element.rectangle().area();
    const std::optional<Vec2> point = element.rectangle().toLocal(screenPoint, camera);
    // Padding widens the area here: from 0 to 100 with 10 on both sides takes -10 up to, but not
    // including, 110.
    return point && point->x >= area.x - more.x && point->y >= area.y - more.y
        && point->x < area.right() + more.z && point->y < area.top() + more.w;
}

} // namespace

// Calls `found` for each hit, topmost first, until it returns true.
template <class Found> void Canvases::visitHits(Vec2 screenPoint, Found&& found)
{
    refreshPictures(); // a handler before may have closed or moved something
    for (const CanvasSpace space : {CanvasSpace::Overlay, CanvasSpace::Camera, CanvasSpace::World}) {
        const std::span<const CanvasRun> runs = m_stack.runs(space);
        for (auto run = runs.rbegin(); run != runs.rend(); ++run) {
            if (!run->takesPointers || run->firstHit == run->endHit)
                continue;
            const Camera* camera = run->canvas->camera();
            const std::optional<Vec2> point = meetPlane(screenRay(screenPoint, camera), run->matrix);
            // The point and the clip are both in the units of the run's canvas.
            if (!point || (run->clip && !run->clip->contains(*point)))
                continue;
            // Compares before it decrements, so the unsigned index can't wrap: 0 to 3 visits 2, 1,
            // 0.
            for (uint32_t i = run->endHit; i-- > run->firstHit;) {
                const Canvas::HitArea& area = run->canvas->m_hits[i];
                Graphic* element = area.bounds.contains(*point) ? area.element.get() : nullptr;
                // The cheap test of the bounds comes first; a turned element fills just a part of
                // them and needs the exact one.
                if (!element || (area.isTurned && !isInside(*element, screenPoint, camera))
                    || isRefused(*element, screenPoint, camera))
                    continue;
                if (found(PointerHit{element, run->canvas}))
                    return;
            }
        }
    }
}

void Canvases::hits(Vec2 screenPoint, std::vector<PointerHit>& found)
{
    visitHits(screenPoint, [&](const PointerHit& hit) {
        found.push_back(hit);
        return false;
    });
}

PointerHit Canvases::topmost(Vec2 screenPoint)
{
    PointerHit top;
    visitHits(screenPoint, [&](const PointerHit& hit) {
        top = hit;
        return true;
    });
    return top;
}

} // namespace eng
