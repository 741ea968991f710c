#pragma once

#include "engine/objects/Callback.h"
#include "engine/types/Single.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointers.h"

namespace eng {

/// Commands of one canvas' picture that are drawn in one go.
struct CanvasPart {
    const Canvas* canvas = nullptr;
    uint32_t firstCommand = 0, endCommand = 0; // in `canvas->picture()`
    Mat4 matrix{1}; // canvas units to the world; to pixels for overlays
    std::optional<Rect> clip; // what scroll views around a nested canvas leave of it, in its units
    float alpha = 1; // of the groups around the canvas
    int order = 0;
    size_t place = 0; // among those of the same order

    uint32_t firstHit = 0, endHit = 0;
    bool takesPointers = true;
};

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

    /// The part of the window that overlays fill, in pixels.
    void setScreen(const Rect& pixels);
    const Rect& screen() const { return m_screen; }

    /// Step 9 of the frame: layout, `resized` hooks, the before-draw notice, then new pictures of what
    /// changed.
    void layout();
    Notice<> beforeDraw; // a listener may remove itself

    /// In drawing order, until the next call. Cameras draw those in their own space and the world's; overlays
    /// come last.
    std::span<const CanvasPart> parts(CanvasSpace space) const { return m_parts[static_cast<size_t>(space)]; }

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
    struct Root {
        Canvas* canvas;
        CanvasPart around;
    };

    void join(Canvas& canvas);
    void leave(Canvas& canvas);
    void layoutWaiting();
    void layout(Rectangle& rectangle);
    void layout(Object& object, Axis axis, bool isPlaced);
    void tellResized();
    void findResized(Object& object);
    void refreshPictures();
    void arrange();
    void arrange(Canvas& canvas, CanvasPart part, int order);
    template <class Found> void visitHits(Vec2 screenPoint, Found&& found);

    Rect m_screen{0, 0, 1080, 1920};
    std::vector<Canvas*> m_canvases; // the running ones
    std::vector<CanvasPart> m_parts[3]; // by CanvasSpace
    std::vector<Root> m_roots;
    std::vector<Handle<Rectangle>> m_waiting, m_resized;
    bool m_isLayingOut = false;
    Pointers m_pointers;
};

} // namespace eng
