#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerHandlers.h"
#include "inventory/InventoryItemCreateData.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

struct RewardItemPreview;

/// An amount of one item, in the colours of its rarity. Whoever touches it reads what it is, unless the slot
/// lies on a button.
class ItemSlotWidget final : public ScreenWidget,
                             public IInitializeWithContext,
                             public eng::PointerClickHandler {
    DESCRIBED(ItemSlotWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Frame); // may be none
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Count);

public:
    void SetItem(const InventoryItemCreateData& item); // chests show how many things are in them
    void SetPreview(const RewardItemPreview& preview); // what may come
    void SetCount(int count); // 0: without one

    void pointerClicked(eng::PointerData& pointer) override;

private:
    void Initialize(IContext& context) override { m_Context = &context; }
    void ShowPicture(const eng::AssetAddress& icon, const RaritySettingId& rarity);

    IContext* m_Context = nullptr;
    InventoryItemCreateData m_Item; // none for a preview
    std::string m_Description; // of a preview
};

} // namespace Corvane
