/*
 * Holds what visible canvas elements share and tells their canvas when its picture is out of date.
 * Setters store a value and pass through `changed`, which does nothing while there is no rectangle
 * or canvas.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/Canvas.h"

namespace eng {

void Graphic::attached()
{
    // `rectangle()` requires one, so it has to exist from the start.
    object().getOrAdd<Rectangle>();
}

void Graphic::enabled()
{
    changed();
}

void Graphic::disabled()
{
    changed();
}

void Graphic::changed()
{
    if (const Rectangle* rectangle = Rectangle::of(object()))
        if (Canvas* canvas = rectangle->canvas())
            canvas->pictureChanged();
}

void Graphic::setColour(Colour colour)
{
    // An equal colour returns early, so setting it each frame costs no new picture.
    if (m_colour == colour)
        return;
    m_colour = colour;
    changed();
}

void Graphic::setTakesPointers(bool takes)
{
    m_takesPointers = takes;
    changed();
}

void Graphic::setPointerPadding(Vec4 padding)
{
    m_pointerPadding = padding;
    changed();
}

void Graphic::setMaterial(AssetRef<Material> material)
{
    m_material = std::move(material);
    changed();
}

void Graphic::setTint(Colour tint)
{
    if (m_tint == tint)
        return;
    m_tint = tint;
    changed();
}

void Graphic::showState(ControlState, Showing) { }

} // namespace eng
