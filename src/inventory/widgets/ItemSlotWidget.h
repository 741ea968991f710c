#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// An amount of one item, in the colours of its rarity.
class ItemSlotWidget final : public eng::Component {
    DESCRIBED(ItemSlotWidget, eng::Component)
    FIELD(eng::Handle<eng::Block>, m_Frame); // may be none
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Count);

public:
    void SetItem(const InventoryItemCreateData& item);
    void SetPicture(
        const eng::AssetAddress& icon, const RaritySettingId& rarity, int count); // 0: without one
};

} // namespace Corvane
