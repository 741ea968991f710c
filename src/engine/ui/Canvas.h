#pragma once

#include "engine/render/Camera.h"
#include "engine/render/PaintList.h"
#include "engine/ui/Rectangle.h"

namespace eng {

class FlatVisual;
class Graphic;

ENUMERATION(CanvasSpace,
    Overlay, // in pixels, above all cameras
    Camera, // on a plane that fills the camera's view
    World) // an object among the others: bars over enemies

ENUMERATION(CanvasScale, None,
    Match, // between the ratio of the widths and that of the heights, by `match`
    Expand, // the reference size fits in
    Shrink) // the reference size covers the view

/// The root of interface elements. It records their picture as a PaintList and records anew only when one of
/// them changes. A canvas below another is drawn in its place among the siblings, or by its own order if it
/// has one; moving it doesn't touch any picture. A disabled one isn't drawn and takes no pointers.
class Canvas : public Component {
    DESCRIBED(Canvas, Component)
    FIELD(CanvasSpace, m_space, storedAs("space")) = CanvasSpace::Overlay; // of a nested one: its parent's
    FIELD(int, m_order, storedAs("order")) = 0; // highest on top, up to 32767
    FIELD(bool, m_ordersItself, storedAs("ordersItself")) = false; // for nested ones
    FIELD(bool, m_takesPointers, storedAs("takesPointers")) = true;
    FIELD(CanvasScale, m_scale, storedAs("scale")) = CanvasScale::Expand;
    FIELD(Vec2, m_referenceSize, storedAs("referenceSize")) = Vec2(1080, 1920);
    FIELD(float, m_match, storedAs("match")) = 0; // 0: widths, 1: heights
    FIELD(Handle<Camera>, m_camera, storedAs("camera")); // none: the first running one
    FIELD(float, m_distance, storedAs("distance")) = 10; // of the plane before the camera, in world units

public:
    Rectangle& rectangle() const { return *Rectangle::of(object()); }
    CanvasSpace space() const { return root().m_space; }
    void setSpace(CanvasSpace space);
    Camera* camera() const; // none for overlays
    void setCamera(Camera* camera);
    float distance() const { return m_distance; }
    void setDistance(float distance);

    int order() const { return m_order; }
    bool ordersItself() const { return m_ordersItself; }
    void setOrder(int order); // a nested canvas orders itself from then on
    bool takesPointers() const { return m_takesPointers; }
    void setTakesPointers(bool takes) { m_takesPointers = takes; }

    void setScale(CanvasScale scale, Vec2 referenceSize, float match = 0);
    float scaleFactor() const { return root().m_scaleFactor; } // pixels a canvas unit
    Rect pixelRect() const { return root().m_pixels; }

    bool isNested() const { return parentCanvas() != nullptr; }
    Canvas* parentCanvas() const;
    const Canvas& root() const;

    /// An element has a new look or place: the picture is recorded again before it is next drawn.
    void pictureChanged() { m_pictureIsOld = true; }
    /// Also tells the `resized` hooks of elements whose size is a new one.
    void sizesChanged() { m_pictureIsOld = m_sizesAreOld = true; }

    const PaintList& picture() const { return m_picture; }

    void afterReading();

protected:
    /// Pixels a canvas unit, for a view of so many pixels.
    virtual float computeScale(Vec2 view) const;

    void attached() override;
    void created() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override;

private:
    friend class Canvases;
    friend class CanvasStack;
    friend class Recorder;

    /// What a pointer may hit, in drawing order.
    struct HitArea {
        Handle<Graphic> element;
        Rect bounds; // in canvas units, clipped
        bool isTurned = false; // then the bounds are larger than the element
    };
    /// Another canvas, or a sprite or effect that changes by itself. It is drawn after the first `command`
    /// commands of this one.
    struct Inset {
        Handle<Canvas> canvas;
        Handle<FlatVisual> visual;
        uint32_t command = 0, hit = 0;
        std::optional<Rect> clip; // in this canvas' units
        float alpha = 1;
        bool takesPointers = true;
    };

    void refit();
    void fitView(); // takes size and place from the screen or the camera, if they are new
    void record();

    float m_scaleFactor = 1;
    Rect m_pixels;
    Mat4 m_view{0}; // the camera's matrix or that of the screen, as of the last fitting
    bool m_pictureIsOld = true, m_sizesAreOld = true;
    PaintList m_picture;
    std::vector<HitArea> m_hits;
    std::vector<Inset> m_insets;
};

} // namespace eng
