#include "inventory/IInventoryController.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What the player has of all that no other page counts.
class InventoryScreen final : public SimpleScreen {
    DESCRIBED(InventoryScreen, SimpleScreen)
    FIELD(std::vector<ItemSettingsID>, m_ItemsToDisplay); // in this order, those that the player has
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlotTemplate);
    FIELD(eng::Handle<eng::Object>, m_NothingGroup);

    void OnShow(bool) override { Follow(InventoryMessages::ITEM_CHANGE, {this, &InventoryScreen::Refresh}); }
    void Refresh()
    {
        ItemList owned;
        for (const ItemSettingsID& item : m_ItemsToDisplay)
            if (const int count = Service<IInventoryController>().GetItemsCountByID(item); count > 0)
                owned.emplace_back(item, count);
        m_NothingGroup->setActive(owned.empty());
        const std::vector<ItemSlotWidget*> slots
            = PopulateChildWidgets(*m_Content, *m_RewardSlotTemplate, owned.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < owned.size(); ++i)
            slots[i]->SetItem(owned[i]);
    }
};

} // namespace Corvane
