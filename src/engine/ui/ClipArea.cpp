/*
 * Works out the area that a padding leaves of a rectangle, and has the canvas record its picture
 * again when the clipping changes.
 */
#include "engine/ui/ClipArea.h"

#include "engine/ui/Canvas.h"

namespace eng {

Rect ClipArea::area() const
{
    const Rect whole = Rectangle::require(object()).area();
    // Sizes stop at 0: a width of 100 with 60 off both sides gives 0, not -20.
    return {whole.x + m_padding.x, whole.y + m_padding.y,
        std::max(0.f, whole.width - m_padding.x - m_padding.z),
        std::max(0.f, whole.height - m_padding.y - m_padding.w)};
}

void ClipArea::setPadding(Vec4 padding)
{
    m_padding = padding;
    changed();
}

void ClipArea::changed()
{
    if (const Rectangle* rectangle = Rectangle::of(object()))
        if (Canvas* canvas = rectangle->canvas())
            canvas->pictureChanged();
}

} // namespace eng
