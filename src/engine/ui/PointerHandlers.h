#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Object.h"

namespace eng {

class Camera;

/// What a pointer does in the interface. Positions in pixels of the window.
struct PointerData {
    int64_t id = 0;
    int button = 0;
    Vec2 position{0};
    Vec2 movement{0}; // since the last event
    Vec2 pressPosition{0};
    Vec2 scroll{0};
    const Camera* pressCamera = nullptr; // of the canvas there, or where it was pressed; none for overlays
    bool isDragging = false;
    bool isClickPossible = false; // pressed, and neither dragged nor cancelled since
    Handle<Object> under; // the topmost element there, whether it handles anything or not
    Handle<Object> pressed, dragged; // who got "down", and who gets the drag
    /// Set on "down" by whoever goes away with that: the same press begins anew on what lay below, which sees
    /// it here.
    bool isPassedOn = false;
};

// What a component implements to hear of pointers. An event goes to the element under the pointer, or to its
// nearest parent with a handler; every running handler on that object gets it.

class PointerEnterHandler {
public:
    virtual void pointerEntered(PointerData& pointer) = 0;

protected:
    ~PointerEnterHandler() = default;
};

class PointerLeaveHandler {
public:
    virtual void pointerLeft(PointerData& pointer) = 0;

protected:
    ~PointerLeaveHandler() = default;
};

class PointerDownHandler {
public:
    virtual void pointerDown(PointerData& pointer) = 0;

protected:
    ~PointerDownHandler() = default;
};

/// Always follows "down", wherever the pointer is then; at the begin of a drag if another object takes that.
class PointerUpHandler {
public:
    virtual void pointerUp(PointerData& pointer) = 0;

protected:
    ~PointerUpHandler() = default;
};

/// Pressed and released on the same object without a drag.
class PointerClickHandler {
public:
    virtual void pointerClicked(PointerData& pointer) = 0;

protected:
    ~PointerClickHandler() = default;
};

/// A pressed pointer that moves beyond the threshold.
class DragHandler {
public:
    virtual void dragPossible(PointerData& pointer) { static_cast<void>(pointer); } // pressed, on it or below
    virtual void dragForgone(PointerData& pointer) { static_cast<void>(pointer); } // released without a drag
    virtual void dragBegan(PointerData& pointer) { static_cast<void>(pointer); }
    virtual void dragged(PointerData& pointer) = 0;
    virtual void dragEnded(PointerData& pointer) { static_cast<void>(pointer); }

protected:
    ~DragHandler() = default;
};

class ScrollHandler {
public:
    virtual void scrolled(PointerData& pointer) = 0;

protected:
    ~ScrollHandler() = default;
};

class SubmitHandler {
public:
    virtual void submitted(PointerData& pointer) = 0;

protected:
    ~SubmitHandler() = default;
};

/// Lets an element and all below it refuse points: round buttons, holes in a curtain.
class PointerFilter {
public:
    virtual bool takes(Vec2 screenPoint, const Camera* camera) const = 0;

protected:
    ~PointerFilter() = default;
};

/// The object itself or its nearest parent with a running handler.
template <class Handler> Object* handlerAbove(Object* object)
{
    for (; object; object = object->parent())
        for (Component* component : object->components())
            if (component->isRunning() && is<Handler>(component))
                return object;
    return nullptr;
}

/// Sends an event to the handlers of one object only: `send(button, &PointerClickHandler::pointerClicked)`.
/// Answers whether there was one.
template <class Handler> bool send(Object& object, void (Handler::*event)(PointerData&), PointerData& pointer)
{
    bool found = false;
    const Handle<Object> alive(&object);
    for (size_t i = 0; alive.exists() && i < object.components().size(); ++i) {
        Component* component = object.components()[i];
        Handler* handler = component->isRunning() ? as<Handler>(component) : nullptr;
        if (!handler)
            continue;
        found = true;
        guard(component, [&] { (handler->*event)(pointer); });
    }
    return found;
}
template <class Handler> bool send(Object& object, void (Handler::*event)(PointerData&))
{
    PointerData pointer;
    return send(object, event, pointer);
}

/// Hands an event on to the next handler above the object: a card in a list that lets the list scroll.
template <class Handler>
bool sendAbove(const Object& object, void (Handler::*event)(PointerData&), PointerData& pointer)
{
    Object* next = handlerAbove<Handler>(object.parent());
    return next && send(*next, event, pointer);
}

} // namespace eng
