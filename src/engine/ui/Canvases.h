#pragma once

#include "engine/objects/Callback.h"
#include "engine/types/Single.h"
#include "engine/ui/CanvasStack.h"
#include "engine/ui/Pointers.h"

namespace eng {

/// An element under a point of the screen.
struct PointerHit {
    Graphic* element = nullptr;
    const Canvas* canvas = nullptr;
};

/// All canvases: their layout, their pictures, and what pointers hit in them.
class Canvases : public Single<Canvases> {
public:
    Canvases();
    ~Canvases();

    /// The part of the window that overlays fill, in pixels; none: all of it.
    void setScreen(const std::optional<Rect>& pixels);
    Rect screen() const;

    /// Step 9 of the frame: layout, `resized` hooks, the before-draw notice, then new pictures of what
    /// changed.
    void layout();
    Notice<> beforeDraw; // a listener may remove itself

    /// What to draw in this frame, in drawing order.
    std::span<const PaintPart> inWorld() const { return m_stack.inWorld(); }
    std::span<const PaintPart> overlays() const { return m_stack.overlays(); }

    /// What takes pointers under a point, topmost first; adds to the list.
    void hits(Vec2 screenPoint, std::vector<PointerHit>& found);
    PointerHit topmost(Vec2 screenPoint);

    /// Lays out what has changed below it, now instead of in step 9; without one, everything.
    void layoutNow(Rectangle* rectangle = nullptr);

    /// In step 9: whatever is laid out together with this rectangle.
    void layoutLater(Rectangle& changed);

    Pointers& pointers() { return m_pointers; }

private:
    friend class Canvas;
    friend class Rectangle;
    void join(Canvas& canvas);
    void leave(Canvas& canvas);
    void fitViews();
    void layoutWaiting();
    void layout(Rectangle& rectangle);
    void layout(Object& object, Axis axis, bool isPlaced);
    void tellResized();
    void findResized(Object& object);
    void refreshPictures();
    template <class Found> void visitHits(Vec2 screenPoint, Found&& found);

    std::optional<Rect> m_screen;
    std::vector<Canvas*> m_canvases; // the running ones
    CanvasStack m_stack;
    std::vector<HandleKey> m_waiting; // rectangles that wait for layout, through all lives of what is pooled
    std::vector<Handle<Rectangle>> m_resized;
    std::vector<Handle<Rectangle>> m_spare; // keeps its memory for the next m_resized
    bool m_isLayingOut = false;
    Pointers m_pointers;
};

} // namespace eng
