#pragma once

#include "engine/base/Maths.h"
#include "engine/objects/Callback.h"
#include "engine/types/Single.h"

#include <string>
#include <vector>

namespace eng {

/// Positions in pixels from the window's bottom left.
struct PointerEvent {
    enum class Phase { Down, Move, Up, Cancel, Scroll };
    Phase phase = Phase::Move;
    int64_t id = 0; // the mouse is 0, fingers and pens count from 1
    Vec2 position{0};
    Vec2 scroll{0};
    int button = 0; // 0 left, 1 right, 2 middle
};

enum class Key {
    Unknown,
    Escape,
    Enter,
    Tab,
    Space,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    F1,
    F2,
    F5,
    F12
};

struct Touch {
    int64_t id = 0;
    PointerEvent::Phase phase = PointerEvent::Phase::Down; // the last this frame
    Vec2 position{0};
};

/// How the gamepad is held now. Sticks and cross: -1..1, x to the right, y upwards.
struct Gamepad {
    bool isThere = false;
    Vec2 leftStick{0}, rightStick{0}, cross{0};
    float leftTrigger = 0, rightTrigger = 0; // 0..1
    bool south = false, east = false, start = false; // the face buttons that confirm and go back
    bool leftShoulder = false, rightShoulder = false;
};

/// What the player's hands do. The window and the tests feed events through the same door; they take effect
/// at the next frame's start.
class Input : public Single<Input> {
public:
    void feed(const PointerEvent& event) { m_pointerEvents.push_back(event); }
    void feedKey(Key key, bool down) { m_keyEvents.push_back({key, down}); }
    void feedText(std::string_view text) { m_text += text; }
    void setGamepad(const Gamepad& gamepad) { m_gamepad = gamepad; }
    /// Losing focus releases everything; events that still arrive are delivered.
    void loseFocus();

    /// Everything is told to the interface first. It answers whether a control took the event.
    using PointerHandler = Callback<const PointerEvent&>;
    void setPointerHandler(const PointerHandler& handler) { m_pointerHandler = handler; }
    /// The interface says which pointers lie over a control.
    using OverUI = std::function<bool(int64_t pointer)>;
    void setOverUI(OverUI question) { m_overUI = std::move(question); }

    void advance(); // step 1 of the frame

    // --- the main pointer: the first touch, else the left mouse button
    bool isPressed() const { return m_main.isPressed; }
    bool wasPressed() const { return m_main.wasPressed; } // in this frame
    bool wasReleased() const { return m_main.wasReleased; }
    Vec2 position() const { return m_main.position; }
    int64_t pointer() const { return m_main.id; }
    bool isOverUI(int64_t pointer) const { return m_overUI && m_overUI(pointer); }

    std::span<const Touch> touches() const { return m_touches; }
    float wheel() const { return m_wheel; }
    const Gamepad& gamepad() const { return m_gamepad; }
    bool wasKeyPressed(Key key) const;
    bool wasAnyKeyPressed() const { return !m_pressedKeys.empty(); }
    const std::string& typedText() const { return m_typed; }

    Notice<> focusLost;

private:
    struct Pointer {
        int64_t id = 0;
        Vec2 position{0};
        bool isPressed = false, wasPressed = false, wasReleased = false;
    };
    void handle(const PointerEvent& event);
    void follow(const PointerEvent& event);

    std::vector<PointerEvent> m_pointerEvents, m_now;
    std::vector<std::pair<Key, bool>> m_keyEvents;
    std::vector<Key> m_pressedKeys;
    std::vector<Touch> m_touches;
    std::string m_text, m_typed;
    Pointer m_main;
    Gamepad m_gamepad;
    float m_wheel = 0;
    PointerHandler m_pointerHandler;
    OverUI m_overUI;
};

} // namespace eng
