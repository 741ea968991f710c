#include "engine/ui/Canvases.h"

#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Group.h"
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
    // Its picture goes with it.
    const auto isGone = [&](const PaintPart& part) { return part.list == &canvas.m_picture; };
    std::erase_if(m_inWorld, isGone);
    std::erase_if(m_overlays, isGone);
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
    for (const Handle<Rectangle>& rectangle : std::exchange(m_resized, {}))
        if (rectangle.exists())
            Scenes::current().tellResized(rectangle->object());
}

void Canvases::findResized(Object& object)
{
    if (!object.isActive())
        return;
    if (Rectangle* rectangle = Rectangle::of(object)) {
        const Vec2 size = rectangle->size();
        if (rectangle->m_toldSize != size) {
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
    arrange();
}

void Canvases::arrange()
{
    m_roots.clear();
    for (Canvas* canvas : m_canvases)
        if (!canvas->isNested())
            m_roots.push_back({canvas, {}});
    for (auto& parts : m_parts)
        parts.clear();
    for (size_t i = 0; i < m_roots.size(); ++i) { // nested canvases with an order of their own join the list
        const Root root = m_roots[i];
        arrange(*root.canvas, root.around, root.canvas->m_order);
    }
    const auto isBelow = [](const Part& a, const Part& b) {
        return a.order != b.order ? a.order < b.order : a.place < b.place;
    };
    for (auto& parts : m_parts)
        if (!std::is_sorted(parts.begin(), parts.end(), isBelow))
            std::sort(parts.begin(), parts.end(), isBelow);
    const auto partsOf
        = [this](CanvasSpace space) -> const auto& { return m_parts[static_cast<size_t>(space)]; };
    m_merger.clear();
    m_inWorld.clear();
    for (const Part& part : partsOf(CanvasSpace::World))
        m_merger.add(part, m_inWorld);
    m_inWorld.insert(
        m_inWorld.end(), partsOf(CanvasSpace::Camera).begin(), partsOf(CanvasSpace::Camera).end());
    m_overlays.assign(partsOf(CanvasSpace::Overlay).begin(), partsOf(CanvasSpace::Overlay).end());
}

void Canvases::arrange(Canvas& canvas, Part part, int order)
{
    auto& parts = m_parts[static_cast<size_t>(canvas.space())];
    part.canvas = &canvas;
    part.list = &canvas.m_picture;
    part.camera = canvas.space() == CanvasSpace::Camera ? canvas.camera() : nullptr;
    part.order = order;
    part.matrix = canvas.object().worldMatrix();
    part.takesPointers &= canvas.m_takesPointers;
    if (const Group* group = canvas.object().get<Group>(); group && group->isRunning()) {
        part.alpha *= group->alpha();
        part.takesPointers &= group->takesPointers();
    }
    for (const Canvas::Nested& nested : canvas.m_nested) {
        Canvas* inner = nested.canvas.get();
        if (!inner || !inner->isRunning())
            continue;
        const Mat4 inwards = glm::inverse(inner->object().worldMatrix()) * part.matrix;
        Part around;
        around.alpha = part.alpha * nested.alpha;
        around.takesPointers = part.takesPointers && nested.takesPointers;
        if (part.clip)
            around.clip = boundsOf(*part.clip, inwards);
        if (nested.clip) {
            const Rect clip = boundsOf(*nested.clip, inwards);
            around.clip = around.clip ? overlap(*around.clip, clip) : clip;
        }
        if (inner->m_ordersItself) {
            m_roots.push_back({inner, around});
            continue;
        }
        part.endCommand = nested.command;
        part.endHit = nested.hit;
        part.place = parts.size();
        parts.push_back(part);
        part.firstCommand = part.endCommand;
        part.firstHit = part.endHit;
        arrange(*inner, around, order);
    }
    part.endCommand = static_cast<uint32_t>(canvas.m_picture.commands.size());
    part.endHit = static_cast<uint32_t>(canvas.m_hits.size());
    part.place = parts.size();
    parts.push_back(part);
}

// --- pointers

namespace {

bool isRefused(const Graphic& element, Vec2 screenPoint, const Camera* camera)
{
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
    return point && point->x >= area.x - more.x && point->y >= area.y - more.y
        && point->x < area.right() + more.z && point->y < area.top() + more.w;
}

} // namespace

template <class Found> void Canvases::visitHits(Vec2 screenPoint, Found&& found)
{
    refreshPictures(); // a handler before may have closed or moved something
    for (const CanvasSpace space : {CanvasSpace::Overlay, CanvasSpace::Camera, CanvasSpace::World}) {
        const auto& parts = m_parts[static_cast<size_t>(space)];
        for (auto part = parts.rbegin(); part != parts.rend(); ++part) {
            if (!part->takesPointers || part->firstHit == part->endHit)
                continue;
            const Camera* camera = part->canvas->camera();
            const std::optional<Vec2> point = meetPlane(screenRay(screenPoint, camera), part->matrix);
            if (!point || (part->clip && !part->clip->contains(*point)))
                continue;
            for (uint32_t i = part->endHit; i-- > part->firstHit;) {
                const Canvas::HitArea& area = part->canvas->m_hits[i];
                Graphic* element = area.bounds.contains(*point) ? area.element.get() : nullptr;
                if (!element || (area.isTurned && !isInside(*element, screenPoint, camera))
                    || isRefused(*element, screenPoint, camera))
                    continue;
                if (found(PointerHit{element, part->canvas}))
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
