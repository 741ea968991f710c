#pragma once

#include "engine/ui/Graphic.h"
#include "inventory/InventoryIds.h"

namespace Corvane {

/// One pip for a common thing, two for an uncommon one, and so on: not everybody can tell the colours apart.
/// They stand in the middle of the rectangle's longer side, as large as the other one allows.
class RarityPips final : public eng::Graphic {
    DESCRIBED(RarityPips, eng::Graphic)
public:
    RarityPips() { setTakesPointersByDefault(false); }
    void Show(const RaritySettingId& rarity);
    void paint(eng::Painter& painter) const override;

private:
    int m_Count = 0;
};

} // namespace Corvane
