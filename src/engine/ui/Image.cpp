/*
 * Paints a sprite, or a plain rectangle if it has none, with an optional ink outline. Three
 * sprites can be set, and `shownSprite` decides between them for painting and sizing alike. The
 * setters ask for a new picture through `changed`.
 */
#include "engine/ui/Image.h"

namespace eng {

void Image::setSprite(AssetRef<Sprite> sprite)
{
    if (m_sprite == sprite)
        return;
    m_sprite = std::move(sprite);
    changed();
}

void Image::setOverrideSprite(std::shared_ptr<const Sprite> sprite)
{
    m_overrideSprite = std::move(sprite);
    changed();
}

void Image::setStateSprite(std::shared_ptr<const Sprite> sprite)
{
    m_stateSprite = std::move(sprite);
    changed();
}

const Sprite* Image::shownSprite() const
{
    // The state's sprite wins over the override, and that over the image's own. Clearing one with
    // null brings back the next.
    return m_stateSprite ? m_stateSprite.get() : m_overrideSprite ? m_overrideSprite.get() : m_sprite.get();
}

void Image::setKeepsAspect(bool keeps)
{
    m_keepsAspect = keeps;
    changed();
}

void Image::setFill(const Fill& fill)
{
    m_fillKind = fill.kind;
    m_fillAmount = fill.amount;
    m_fillIsReversed = fill.isReversed;
    changed();
}

void Image::setFillAmount(float amount)
{
    if (m_fillAmount == amount)
        return;
    m_fillAmount = amount;
    changed();
}

void Image::setSizeFromSprite()
{
    // Does nothing while no sprite is there to take the size from.
    if (const Sprite* sprite = shownSprite())
        rectangle().setSize(sprite->size);
}

void Image::setInk(Colour ink, float outline)
{
    m_ink = ink;
    m_outline = outline;
    changed();
}

void Image::paint(Painter& painter) const
{
    Rect place = painter.area();
    const Sprite* sprite = shownSprite();
    if (!sprite) {
        if (m_sprite.isEmpty()) // else it is still on its way
            painter.rectangle(place, shownColour(), fill());
        return;
    }
    // The smaller of the two scales makes it fit both ways: a 200 by 100 sprite in a 100 by 100
    // place gets 0.5 and becomes 100 by 50, centred. The check for sizes above 0 keeps the
    // division defined.
    if (m_keepsAspect && sprite->size.x > 0 && sprite->size.y > 0) {
        const Vec2 size
            = sprite->size * std::min(place.width / sprite->size.x, place.height / sprite->size.y);
        const Vec2 centre = place.centre();
        place = {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
    }
    // The ink takes on the image's alpha, so that the outline fades together with the sprite.
    const Colour ink = m_ink.withAlpha(m_ink.a * shownColour().a);
    // Eight copies, 45 degrees apart, go down before the sprite, which then covers all but their
    // rims.
    for (int i = 0; m_outline > 0 && i < 8; ++i) { // its shape in ink, shifted to all sides
        const float angle = static_cast<float>(i) * Pi / 4;
        const Vec2 shift = Vec2(std::cos(angle), std::sin(angle)) * m_outline;
        painter.silhouette(
            {place.x + shift.x, place.y + shift.y, place.width, place.height}, *sprite, ink, fill());
    }
    painter.sprite(place, *sprite, shownColour(), fill());
}

} // namespace eng
