#pragma once

#include "engine/input/Input.h"
#include "engine/ui/PointerHandlers.h"

#include <vector>

namespace eng {

class Canvases;

/// Turns what the player's hands do into events for the elements of the canvases.
class Pointers {
public:
    explicit Pointers(Canvases& canvases);

    float dragThreshold() const { return m_dragThreshold; }
    void setDragThreshold(float pixels) { m_dragThreshold = pixels; }

    /// An element that takes pointers lies under it, or where it was pressed: a finger that slides off a
    /// button still belongs to it, one that waits for a screen to close is free afterwards.
    bool isOverUI(int64_t id) const;
    void endFrame(); // forgets lifted fingers: the game may ask about them until then

private:
    struct Pointer {
        PointerData data;
        Handle<Object> entered, clickable;
        bool isDown = false, isGone = false;
    };
    Pointer& find(int64_t id);
    void handle(const PointerEvent& event);
    void look(Pointer& pointer, const PointerEvent& event);
    void findUnder(Pointer& pointer);
    void enter(Pointer& pointer, Object* object);
    void press(Pointer& pointer);
    void move(Pointer& pointer);
    void lift(Pointer& pointer, bool isCancelled);
    void liftPressed(Pointer& pointer);

    Canvases& m_canvases;
    std::vector<std::unique_ptr<Pointer>> m_pointers; // handlers may feed events that add one
    float m_dragThreshold = 10;
};

} // namespace eng
