#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "engine/input/Input.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/viewport/ViewportService.h"

namespace Corvane {

namespace {

using eng::Vec2;
using Phase = eng::PointerEvent::Phase;

constexpr eng::Colour Cyan{0, 1, 1, 1}, Yellow{1, 0.92f, 0.016f, 1};

/// Nothing in the middle, and slow near it.
Vec2 ShapeStick(Vec2 stick)
{
    constexpr float DeadZone = 0.12f;
    const float length = glm::length(stick);
    if (length <= DeadZone)
        return Vec2(0);
    const float way = std::min((length - DeadZone) / (1 - DeadZone), 1.f);
    return stick / length * way * way;
}

Vec2 Clamp(Vec2 position, const eng::Rect& surface)
{
    const Vec2 low(surface.x, surface.y);
    return glm::clamp(position, low, low + glm::max(Vec2(surface.width, surface.height) - 1.f, Vec2(0)));
}

/// Lets a gamepad move a cursor that taps like the mouse: the sticks and the cross move it, the lower button
/// or the right trigger presses, the shoulders scroll, the right button or start goes back. It hides when the
/// player takes the mouse, a finger or the keyboard instead.
class GamepadInputService final : public IInitializeWithContext,
                                  public IUpdateable,
                                  private ISceneryState,
                                  public UsesContext {
    eng::Handle<eng::Object> m_Canvas;
    eng::Handle<eng::Rectangle> m_Cursor;
    eng::Handle<eng::Image> m_CursorCenter;

    Vec2 m_Position{0}; // pixels of the window
    eng::Rect m_Surface; // where it may be
    double m_LastSampleSeconds = 0;
    bool m_Active = false, m_Pressed = false;
    bool m_PressIsNew = false; // the screens see it at the next frame's start
    bool m_WaitForRelease = true; // what was held when the cursor came must not press anything
    bool m_HasGoneBack = false; // that Escape is ours

    void Initialize(IContext&) override { Service<ISceneryService>().RegisterStateListener(*this); }
    void DeInitialize() override { Service<ISceneryService>().UnregisterStateListener(*this); }

    /// A press that began on one screen must not end on another. A new one may close an explanation itself,
    /// and goes on below.
    void OnSceneryChange(const ScenerySettingId&, const ScenerySettingId&) override
    {
        if (!m_PressIsNew)
            CancelPress();
    }
    void OnSceneryClose(const ScenerySettingId& from, const ScenerySettingId& to) override
    {
        OnSceneryChange(from, to);
    }

    void OnUpdate(float) override
    {
        m_PressIsNew = false;
        const double now = eng::sinceStart();
        const auto elapsed = static_cast<float>(now - std::exchange(m_LastSampleSeconds, now));
        const eng::Gamepad& pad = eng::Input::current().gamepad();
        const bool isAway = !eng::App::current().hasFocus() || eng::App::current().isPaused();
        const bool isPressedByOthers = !m_Active && eng::Input::current().isPressed();
        if (!pad.isThere || isAway || isPressedByOthers || (m_Active && UsesSomethingElse())) {
            Deactivate();
            return;
        }
        FitToScreen();
        const bool press = pad.south || pad.rightTrigger > 0.5f;
        const bool back = pad.east || pad.start;
        if (m_WaitForRelease) {
            m_WaitForRelease = press || back;
            return;
        }
        Vec2 movement = ShapeStick(pad.leftStick) + 0.65f * ShapeStick(pad.rightStick) + 0.3f * pad.cross;
        if (pad.leftTrigger > 0.5f)
            movement *= 0.25f;
        const int scroll = pad.rightShoulder - pad.leftShoulder;
        if (!m_Active && movement == Vec2(0) && !press && !back && scroll == 0)
            return;
        Activate();
        if (back)
            GoBack();
        else
            Drive(movement, press, scroll, elapsed);
    }

    bool UsesSomethingElse()
    {
        const eng::Input& input = eng::Input::current();
        const bool hasTyped = input.wasAnyKeyPressed() && !std::exchange(m_HasGoneBack, false);
        return hasTyped || !input.touches().empty() || input.position() != m_Position;
    }

    /// In another window it stays at the same part of the screen.
    void FitToScreen()
    {
        const eng::Rect surface = Service<ViewportService>().State().SafePixels;
        if (surface == m_Surface)
            return;
        const Vec2 old(m_Surface.width, m_Surface.height);
        const Vec2 part = m_Surface.width > 0 && m_Surface.height > 0
            ? (m_Position - Vec2(m_Surface.x, m_Surface.y)) / old
            : Vec2(0.5f, 0.6f);
        CancelPress();
        m_Surface = surface;
        m_Position = Clamp(Vec2(surface.x, surface.y) + part * Vec2(surface.width, surface.height), surface);
        if (m_Active)
            Feed(Phase::Move);
    }

    void Drive(Vec2 movement, bool press, int scroll, float elapsed)
    {
        constexpr float LongestFrame = 0.25f; // after a longer one the cursor would leap
        const float speed = 1.2f * std::min(m_Surface.width, m_Surface.height); // pixels a second
        if (const float length = glm::length(movement); length > 1)
            movement /= length;
        if (elapsed <= LongestFrame)
            m_Position = Clamp(m_Position + movement * speed * elapsed, m_Surface);
        Feed(Phase::Move);
        if (press && !m_Pressed) {
            Feed(Phase::Down);
            m_Pressed = m_PressIsNew = true;
        } else if (!press && std::exchange(m_Pressed, false)) {
            Feed(Phase::Up);
        }
        if (scroll != 0) {
            constexpr float Speed = 10; // notches of a wheel a second
            eng::Input::current().feed({Phase::Scroll, 0, m_Position,
                {0, static_cast<float>(scroll) * Speed * std::min(elapsed, 0.05f)}, 0});
        }
        m_Cursor->object().setPosition(eng::Vec3(m_Position, 0));
        m_CursorCenter->setColour(press ? Yellow : Cyan);
    }

    void GoBack()
    {
        CancelPress();
        m_HasGoneBack = true;
        eng::Input::current().feedKey(eng::Key::Escape, true);
        eng::Input::current().feedKey(eng::Key::Escape, false);
        m_WaitForRelease = true;
    }

    void CancelPress()
    {
        if (std::exchange(m_Pressed, false)) {
            Feed(Phase::Cancel);
            m_WaitForRelease = true;
        }
    }

    void Feed(Phase phase) const { eng::Input::current().feed({phase, 0, m_Position, {}, 0}); }

    // --- the cursor

    void Activate()
    {
        if (std::exchange(m_Active, true))
            return;
        if (!m_Canvas)
            CreateCursor();
        m_Canvas->setActive(true);
        Feed(Phase::Move);
        m_Cursor->object().setLocalScale(
            eng::Vec3(std::max(0.6f, std::min(m_Surface.width, m_Surface.height) / 1000)));
    }
    void Deactivate()
    {
        CancelPress();
        m_WaitForRelease = true;
        if (std::exchange(m_Active, false) && m_Canvas)
            m_Canvas->setActive(false);
    }

    void CreateCursor()
    {
        eng::Object& holder = eng::create("Controller cursor canvas");
        eng::keep(holder);
        m_Canvas = &holder;
        eng::Canvas& canvas = holder.add<eng::Canvas>();
        constexpr int OverEverything = 32766;
        canvas.setOrder(OverEverything);
        canvas.setTakesPointers(false);
        canvas.setScale(eng::CanvasScale::None, Vec2(1)); // in pixels, as the pointer
        eng::Rectangle& cursor = eng::createElement("Controller cursor", holder);
        cursor.setAnchors(Vec2(0), Vec2(0));
        cursor.setOffsets(Vec2(0), Vec2(0));
        m_Cursor = &cursor;
        constexpr eng::Colour Black{0, 0, 0, 1}, White{1, 1, 1, 1};
        const std::pair<Vec2, eng::Colour> parts[]
            = {{{38, 8}, Black}, {{8, 38}, Black}, {{34, 3}, White}, {{3, 34}, White}, {{7, 7}, Cyan}};
        for (const auto& [size, colour] : parts) {
            eng::Rectangle& part = eng::createElement("Reticle", cursor.object());
            part.setOffsets(-size / 2.f, size / 2.f);
            eng::Image& image = part.object().add<eng::Image>();
            image.setColour(colour);
            m_CursorCenter = &image;
        }
    }
};

const RegisterService<GamepadInputService> Registered;

} // namespace

} // namespace Corvane
