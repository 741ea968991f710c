/*
 * Keeps one record per pointer id and turns raw input events into calls on the handler interfaces
 * of the elements. Each event first updates the position and the element under it, which may send
 * "left" and "entered", and then goes on to a press, a scroll, a move or a lift. What got the
 * press, the drag and the click is held in handles, because a handler may destroy objects or feed
 * further events while one is being sent. Records of lifted fingers stay until endFrame() removes
 * them.
 */
#include "engine/ui/Pointers.h"

#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/MovesAlong.h"

namespace eng {

using Phase = PointerEvent::Phase;

namespace {

/// Only now it's known where the finger goes.
void chooseDragged(PointerData& data)
{
    // The whole way since the press decides, not the last movement.
    const Handle<Object> taker(
        handlerAlong<DragHandler>(data.dragged.get(), data.position - data.pressPosition));
    if (taker == data.dragged)
        return;
    // The taker is stored before the event goes out, so the old candidate already sees the new one
    // in `dragged`. move() has checked that the old one exists.
    send(*std::exchange(data.dragged, taker), &DragHandler::dragForgone, data);
    // Asked only now, since the handler of dragForgone may have destroyed the taker.
    if (taker.exists())
        send(*taker, &DragHandler::dragPossible, data);
}

} // namespace

Pointers::Pointers(Canvases& canvases)
    : m_canvases(canvases)
{
    if (Input* input = Input::currentOrNone()) {
        input->setPointerHandler({this, &Pointers::handle});
        input->setOverUI([this](int64_t id) { return isOverUI(id); });
    }
}

Pointers::Pointer& Pointers::find(int64_t id)
{
    for (const auto& pointer : m_pointers)
        if (pointer->data.id == id)
            return *pointer;
    // The vector may grow while handle() still holds a reference to another record; the unique_ptr
    // keeps that record at its address.
    m_pointers.push_back(std::make_unique<Pointer>());
    m_pointers.back()->data.id = id;
    return *m_pointers.back();
}

bool Pointers::isOverUI(int64_t id) const
{
    // Only searches, unlike find(): asking about an unknown id must not create a record.
    const auto pointer = std::ranges::find(m_pointers, id, [](const auto& known) { return known->data.id; });
    if (pointer == m_pointers.end())
        return false;
    const PointerData& data = (*pointer)->data;
    // Asks what lies at the place of the press now, not what lay there then, so a closed screen no
    // longer holds the pointer.
    return m_canvases.topmost(data.position).element
        || ((*pointer)->isDown && m_canvases.topmost(data.pressPosition).element);
}

void Pointers::endFrame()
{
    std::erase_if(m_pointers, [](const auto& pointer) { return pointer->isGone; });
}

void Pointers::handle(const PointerEvent& event)
{
    Pointer& pointer = find(event.id);
    // With button 0 held, "down" and "up" of button 1 are both dropped here, and the press lasts
    // until button 0 goes up. A cancel ends it whatever the button.
    if (event.phase == Phase::Down && pointer.isDown)
        return; // a second button of the mouse
    const bool isLift = event.phase == Phase::Up || event.phase == Phase::Cancel;
    if (event.phase == Phase::Up && pointer.isDown && event.button != pointer.data.button)
        return;

    look(pointer, event);
    if (event.phase == Phase::Down) {
        // An id that comes back in the frame of its lift would otherwise be erased by endFrame()
        // while pressed.
        pointer.isGone = false;
        pointer.data.button = event.button;
        pointer.data.isPassedOn = false;
        press(pointer);
    } else if (event.phase == Phase::Scroll) {
        pointer.data.scroll = event.scroll;
        if (Object* target = handlerAlong<ScrollHandler>(pointer.data.under.get(), event.scroll))
            send(*target, &ScrollHandler::scrolled, pointer.data);
    } else if (pointer.isDown) {
        // A lift moves first: a drag gets its last step before it ends, and a release beyond the
        // threshold does not count as a click.
        move(pointer);
        if (isLift)
            lift(pointer, event.phase == Phase::Cancel);
    }
    if (isLift && event.id > 0) { // no finger stays above the glass; a mouse does
        enter(pointer, nullptr);
        pointer.isGone = true;
    }
}

void Pointers::look(Pointer& pointer, const PointerEvent& event)
{
    PointerData& data = pointer.data;
    // A finger can land anywhere: a first touch at (300, 200) would otherwise report that as its
    // movement, as a new record starts at 0.
    data.movement = event.phase == Phase::Down ? Vec2(0) : event.position - data.position;
    data.position = event.position;
    findUnder(pointer);
}

void Pointers::findUnder(Pointer& pointer)
{
    PointerData& data = pointer.data;
    const PointerHit hit = m_canvases.topmost(data.position);
    data.under = hit.element ? &hit.element->object() : nullptr;
    // For "down" this still applies, because press() sets isDown only after the look.
    if (!pointer.isDown)
        data.pressCamera = hit.canvas ? hit.canvas->root().camera() : nullptr;
    enter(pointer, data.under.get());
}

void Pointers::enter(Pointer& pointer, Object* object)
{
    // Climbs to the nearest object that hears of either event, or to none. Moving between two
    // children of the same such object therefore sends nothing.
    for (; object; object = object->parent()) {
        const auto& components = object->components();
        if (std::any_of(components.begin(), components.end(), [](const Component* component) {
                return component->isRunning()
                    && (is<PointerEnterHandler>(component) || is<PointerLeaveHandler>(component));
            }))
            break;
    }
    if (pointer.entered == object)
        return;
    const Handle<Object> next(object);
    // Exchanged before sending, so an event fed by the handler finds the new state and does not
    // send "left" twice.
    if (Object* left = std::exchange(pointer.entered, next).get())
        send(*left, &PointerLeaveHandler::pointerLeft, pointer.data);
    if (next.exists())
        send(*next, &PointerEnterHandler::pointerEntered, pointer.data);
}

void Pointers::press(Pointer& pointer)
{
    PointerData& data = pointer.data;
    Object* under = data.under.get();
    pointer.isDown = true;
    data.pressPosition = data.position;
    data.isDragging = false;
    data.isClickPossible = true;
    // The three are looked up separately and may differ: a press on a button in a list can click
    // the button and drag the list.
    data.pressed = handlerAbove<PointerDownHandler>(under);
    data.dragged = handlerAbove<DragHandler>(under);
    pointer.clickable = handlerAbove<PointerClickHandler>(under);
    // The flag is still set when press() calls itself below, so one press is passed on at most
    // once.
    const bool wasPassedOn = data.isPassedOn;
    if (data.pressed.exists())
        send(*data.pressed, &PointerDownHandler::pointerDown, data);
    if (!pointer.isDown)
        return; // that has ended it
    if (data.isPassedOn && !wasPassedOn) {
        // Released first, so that findUnder() also takes the camera of what lay below.
        pointer.isDown = false;
        findUnder(pointer);
        return press(pointer);
    }
    if (data.dragged.exists())
        send(*data.dragged, &DragHandler::dragPossible, data);
}

void Pointers::move(Pointer& pointer)
{
    PointerData& data = pointer.data;
    // Measured from the press, so slow movement adds up: with a threshold of 10, steps of 4 pixels
    // in one direction begin the drag at the third. Coming back does not make a click possible
    // again.
    const bool isAway = glm::distance(data.position, data.pressPosition) >= m_dragThreshold;
    data.isClickPossible &= !isAway; // also where there is nothing to drag
    if (!data.dragged.exists() || (!data.isDragging && !isAway))
        return;
    if (!data.isDragging) {
        chooseDragged(data);
        data.isDragging = true;
        if (data.dragged.exists())
            send(*data.dragged, &DragHandler::dragBegan, data);
        // The pressed element hears "up" now if another takes the drag; lift() then finds
        // `pressed` empty and sends no second one.
        if (data.pressed != data.dragged)
            liftPressed(pointer);
    }
    if (data.dragged.exists() && data.movement != Vec2(0))
        send(*data.dragged, &DragHandler::dragged, data);
}

void Pointers::liftPressed(Pointer& pointer)
{
    if (Object* pressed = std::exchange(pointer.data.pressed, nullptr).get())
        send(*pressed, &PointerUpHandler::pointerUp, pointer.data);
}

void Pointers::lift(Pointer& pointer, bool isCancelled)
{
    PointerData& data = pointer.data;
    pointer.isDown = false;
    if (isCancelled)
        data.isClickPossible = false;
    liftPressed(pointer);
    // `under` is fresh from this event. Comparing the handlers above, not the elements themselves,
    // lets a press on a button's label and a release on its edge count as a click.
    if (data.isClickPossible && pointer.clickable.exists()
        && pointer.clickable == handlerAbove<PointerClickHandler>(data.under.get()))
        send(*pointer.clickable, &PointerClickHandler::pointerClicked, data);
    // Answers dragPossible in either case: dragEnded if the drag began, dragForgone if not.
    if (data.dragged.exists())
        send(*data.dragged, data.isDragging ? &DragHandler::dragEnded : &DragHandler::dragForgone, data);
    data.isDragging = data.isClickPossible = false;
    data.dragged = nullptr;
    pointer.clickable = nullptr;
}

} // namespace eng
