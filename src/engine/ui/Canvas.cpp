/*
 * Fits a canvas's rectangle to the screen or to a camera's view, and records its picture.
 * Attaching ties the canvas to the rectangle of its object, and enabling joins it to the shared
 * Canvases. Setters that affect the fit go through refit(), which makes fitView() work anew;
 * otherwise that returns early while pixels and view are unchanged. World and nested canvases are
 * not fitted.
 */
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
    // Canvases may already be gone here, so its absence is accepted.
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
    // The outermost canvas decides for all nested in it. Without a camera of its own, the first
    // running one serves, if there is one.
    const Canvas& root = this->root();
    if (root.m_space == CanvasSpace::Overlay)
        return nullptr;
    if (Camera* camera = root.m_camera.get())
        return camera;
    return Camera::running().empty() ? nullptr : Camera::running().front();
}

void Canvas::setDistance(float distance)
{
    m_distance = distance;
    refit();
}

void Canvas::setCamera(Camera* camera)
{
    m_camera = camera;
    refit();
}

void Canvas::setSpace(CanvasSpace space)
{
    m_space = space;
    refit();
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
    refit();
}

float Canvas::computeScale(Vec2 view) const
{
    // For a view of 2000 by 2000 and a reference of 1000 by 500 the ratios are 2 and 4: Expand
    // gives 2, Shrink 4, and Match goes from 2 at match 0 to 4 at match 1.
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

void Canvas::afterReading()
{
    if (!object().isTemplate())
        refit();
}

void Canvas::refit()
{
    // A zero matrix equals no real view, so the comparison in fitView() fails and the fit is
    // redone.
    m_view = Mat4(0);
    fitView();
}

void Canvas::fitView()
{
    if (m_space == CanvasSpace::World || isNested())
        return;
    const Camera* camera = this->camera();
    if (m_space == CanvasSpace::Camera && !camera)
        return;
    const Rect pixels = camera ? camera->pixelRect() : Canvases::current().screen();
    const Mat4 view = camera ? camera->matrix() : Mat4(1);
    if (pixels == m_pixels && view == m_view)
        return;
    m_pixels = pixels;
    m_view = view;
    m_scaleFactor = computeScale(pixels.size());

    Rectangle& rectangle = this->rectangle();
    rectangle.setAnchors(Vec2(0), Vec2(0));
    rectangle.setPivot(Vec2(0.5f));
    rectangle.setSize(pixels.size() / m_scaleFactor);
    // With camera size 5 and 1000 pixels of height, a pixel is 0.01 units. At scale factor 2 the
    // rectangle is 500 high and scaled by 0.02, which gives the view's full 10 units.
    const float unit = camera ? 2 * camera->size() / pixels.height : 1; // of a pixel, in the world
    object().setLocalScale(Vec3(m_scaleFactor * unit));
    object().setRotation(camera ? camera->object().rotation() : Quat(1, 0, 0, 0));
    object().setPosition(
        camera ? camera->viewportToWorld({0.5f, 0.5f, m_distance}) : Vec3(pixels.centre(), 0));
}

void Canvas::record()
{
    // Cleared before recording, so that a mark set while the recorder runs is not lost.
    m_pictureIsOld = false;
    Recorder(*this).run();
}

} // namespace eng
