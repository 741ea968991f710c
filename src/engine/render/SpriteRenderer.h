#pragma once

#include "engine/render/FlatVisual.h"

namespace eng {

/// Shows a sprite in its object's plane, centred; 100 of its pixels are a world unit.
class SpriteRenderer final : public FlatVisual {
    DESCRIBED(SpriteRenderer, FlatVisual)
    FIELD(AssetRef<Sprite>, m_sprite, storedAs("sprite"));

public:
    const AssetRef<Sprite>& sprite() const { return m_sprite; }
    void setSprite(AssetRef<Sprite> sprite) { m_sprite = std::move(sprite); }

    void paint(PaintList& list, const FlatView& view) const override;
};

} // namespace eng
