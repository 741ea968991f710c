#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Texture.h"
#include "engine/ui/ControlState.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerHandlers.h"

namespace eng {

/// What players press. All graphics of its tree show its state in their own way (blocks sink and turn grey);
/// beyond that the target may take tints or other sprites.
class Control : public Component,
                public PointerDownHandler,
                public PointerUpHandler,
                public PointerEnterHandler,
                public PointerLeaveHandler {
    DESCRIBED(Control, Component)
    FIELD(bool, m_interactable, storedAs("interactable")) = true;
    FIELD(Handle<Graphic>, m_target, storedAs("target"));
    FIELD(Colour, m_pressedTint, storedAs("pressedTint"));
    FIELD(Colour, m_disabledTint, storedAs("disabledTint"));
    FIELD(AssetRef<Sprite>, m_pressedSprite, storedAs("pressedSprite"));
    FIELD(AssetRef<Sprite>, m_disabledSprite, storedAs("disabledSprite"));

public:
    Rectangle& rectangle() const { return Rectangle::require(object()); }

    /// Its own flag; `isUsable` also asks the groups above.
    bool isInteractable() const { return m_interactable; }
    void setInteractable(bool interactable);
    bool isUsable() const;
    bool isPressed() const { return m_isDown && m_isInside; }
    ControlState state() const;
    virtual void refreshLook(Showing showing = Showing::Animated);

    Graphic* target() const { return m_target.get(); }
    void setTarget(Graphic* target) { m_target = target; }

    void pointerDown(PointerData& pointer) override;
    void pointerUp(PointerData& pointer) override;
    void pointerEntered(PointerData& pointer) override;
    void pointerLeft(PointerData& pointer) override;

    void afterReading();

protected:
    void attached() override { object().getOrAdd<Rectangle>(); }
    void created() override;
    void enabled() override;
    void disabled() override;
    bool isInside() const { return m_isInside; } // the pointer lies on it

private:
    void showBelow(Object& object, ControlState state, Showing showing);
    void changeState();

    bool m_isDown = false, m_isInside = false;
    ControlState m_shown = ControlState::Normal;
};

} // namespace eng
