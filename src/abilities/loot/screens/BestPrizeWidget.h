#pragma once

#include "inventory/widgets/ItemSlotWidget.h"

namespace Corvane {

/// The best thing of a chest: large for a moment, before it joins the others.
class BestPrizeWidget final : public eng::Component {
    DESCRIBED(BestPrizeWidget, eng::Component)
    FIELD(eng::Handle<ItemSlotWidget>, m_Prize);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_RarityBlocks);
    FIELD(eng::Handle<TextHandler>, m_Rarity); // "Epic"; empty for things without one
    FIELD(eng::Vec2, m_Rise) { 0, 420 }; // out of the chest, canvas units

public:
    void Appear(const InventoryItemCreateData& item, int uid); // `uid`: as the slots want it
    void FlyInto(const eng::Object& slot); // and is gone

private:
    void created() override;

    eng::Vec2 m_Place; // where it is looked at
};

} // namespace Corvane
