#include "engine/ui/Canvas.h"

#include "engine/ui/Canvases.h"
#include "engine/ui/Recorder.h"

namespace eng {

void Canvas::attached()
{
    auto& rectangle = object().getOrAdd<Rectangle>();
    rectangle.m_ownCanvas = this;
    rectangle.treeChanged();
}

void Canvas::destroyed()
{
    if (Rectangle* rectangle = Rectangle::of(object())) {
        rectangle->m_ownCanvas = nullptr;
        rectangle->treeChanged();
    }
}

void Canvas::created()
{
    fitView();
}

void Canvas::enabled()
{
    Canvases::current().join(*this);
    fitView();
    sizesChanged();
}

void Canvas::disabled()
{
    if (Canvases* canvases = Canvases::currentOrNone())
        canvases->leave(*this);
}

Canvas* Canvas::parentCanvas() const
{
    const Rectangle* above = rectangle().parent();
    return above ? above->canvas() : nullptr;
}

const Canvas& Canvas::root() const
{
    const Canvas* above = parentCanvas();
    return above ? above->root() : *this;
}

Camera* Canvas::camera() const
{
    return nullptr;
}

void Canvas::setSpace(CanvasSpace space)
{
    m_space = space;
    fitView();
}

void Canvas::setOrder(int order)
{
    m_order = order;
    m_ordersItself = true;
}

void Canvas::setScale(CanvasScale scale, Vec2 referenceSize, float match)
{
    m_scale = scale;
    m_referenceSize = referenceSize;
    m_match = match;
    fitView();
}

float Canvas::computeScale(Vec2 view) const
{
    const Vec2 ratio = view / m_referenceSize;
    switch (m_scale) {
    case CanvasScale::None:
        return 1;
    case CanvasScale::Match:
        return std::pow(ratio.x, 1 - m_match) * std::pow(ratio.y, m_match);
    case CanvasScale::Expand:
        return std::min(ratio.x, ratio.y);
    case CanvasScale::Shrink:
        return std::max(ratio.x, ratio.y);
    }
    return 1;
}

void Canvas::fitView()
{
    if (object().isTemplate() || m_space == CanvasSpace::World || isNested())
        return;
    m_pixels = Canvases::current().screen();
    m_scaleFactor = computeScale(m_pixels.size());
    Rectangle& rectangle = this->rectangle();
    rectangle.setAnchors(Vec2(0), Vec2(0));
    rectangle.setPivot(Vec2(0.5f));
    rectangle.setSize(m_pixels.size() / m_scaleFactor);
    object().setLocalScale(Vec3(m_scaleFactor));
    object().setRotation(Quat(1, 0, 0, 0));
    object().setPosition(Vec3(m_pixels.centre(), 0));
}

void Canvas::record()
{
    m_pictureIsOld = false;
    Recorder(*this).run();
}

} // namespace eng
