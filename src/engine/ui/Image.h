#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"

namespace eng {

/// A sprite in a canvas; without one a plain rectangle of its colour. Sprites with borders are stretched in
/// nine slices.
class Image : public Graphic {
    DESCRIBED(Image, Graphic)
    FIELD(AssetRef<Sprite>, m_sprite, storedAs("sprite"));
    FIELD(bool, m_keepsAspect, storedAs("keepsAspect")) = false; // fits into the rectangle as a whole
    FIELD(FillKind, m_fillKind, storedAs("fill")) = FillKind::Whole;
    FIELD(float, m_fillAmount, storedAs("amount")) = 1; // 0..1
    FIELD(bool, m_fillIsReversed, storedAs("reversed")) = false;
    FIELD(float, m_outline, storedAs("outline")) = 0; // width of the ink around the sprite's shape
    FIELD(Colour, m_ink, storedAs("ink")) = rgb(0x2A1A3E);

public:
    const AssetRef<Sprite>& sprite() const { return m_sprite; }
    void setSprite(AssetRef<Sprite> sprite);
    /// Shown instead of the sprite, as long as it is set.
    void setOverrideSprite(std::shared_ptr<const Sprite> sprite);
    /// What a control shows in one of its states; stands above both.
    void setStateSprite(std::shared_ptr<const Sprite> sprite);
    const Sprite* shownSprite() const;

    void setKeepsAspect(bool keeps);
    Fill fill() const { return {m_fillKind, m_fillAmount, m_fillIsReversed}; }
    void setFill(const Fill& fill);
    float fillAmount() const { return m_fillAmount; }
    void setFillAmount(float amount);
    void setSizeFromSprite();
    void setInk(Colour ink, float outline);

    void paint(Painter& painter) const override;

private:
    std::shared_ptr<const Sprite> m_overrideSprite, m_stateSprite;
};

} // namespace eng
