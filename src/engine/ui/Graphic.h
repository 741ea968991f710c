#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Material.h"
#include "engine/ui/ControlState.h"
#include "engine/ui/Painter.h"
#include "engine/ui/Rectangle.h"

namespace eng {

/// An element of a canvas that can be seen. Heirs paint themselves when their canvas asks, and call `changed`
/// when they would paint something else.
class Graphic : public Component {
    DESCRIBED(Graphic, Component)
    FIELD(Colour, m_colour, storedAs("colour"));
    FIELD(AssetRef<Material>, m_material, storedAs("material")); // none: the common one
    FIELD(bool, m_takesPointers, storedAs("takesPointers")) = true; // also with alpha 0
    FIELD(Vec4, m_pointerPadding, storedAs("pointerPadding")) = Vec4(0); // outwards

public:
    Rectangle& rectangle() const { return Rectangle::require(object()); }
    Canvas* canvas() const { return rectangle().canvas(); }

    Colour colour() const { return m_colour; }
    void setColour(Colour colour);
    float alpha() const { return m_colour.a; }
    void setAlpha(float alpha) { setColour(m_colour.withAlpha(alpha)); }
    bool takesPointers() const { return m_takesPointers; }
    void setTakesPointers(bool takes);
    Vec4 pointerPadding() const { return m_pointerPadding; }
    void setPointerPadding(Vec4 padding);
    const AssetRef<Material>& material() const { return m_material; }
    void setMaterial(AssetRef<Material> material);
    /// Multiplied with the colour: what a control does to its target.
    void setTint(Colour tint);
    Colour shownColour() const { return m_colour * m_tint; }

    virtual void paint(Painter& painter) const = 0;
    /// The control that the graphic belongs to has a new state.
    virtual void showState(ControlState state, Showing showing);

    void changed();
    void afterReading() { changed(); }

protected:
    void attached() override;
    void enabled() override;
    void disabled() override;
    void setTakesPointersByDefault(bool takes) { m_takesPointers = takes; } // for heirs' constructors

private:
    Colour m_tint;
};

} // namespace eng
