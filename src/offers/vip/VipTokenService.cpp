#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "offers/IVipSystemService.h"
#include "offers/vip/VipInventory.h"

namespace Corvane {
namespace {

/// Whoever has a lifetime token has its pass, and only as long.
class VipTokenService final : public IStarteableWithContext, public UsesContext {
    void OnStart(IContext&) override
    {
        Service<IInventoryController>().RegisterCategoryChange(
            ItemCategory::VipToken, {this, &VipTokenService::OnTokenChanged});
    }
    void OnTokenChanged(const ItemPointer& item, ItemChangeStatus status, int)
    {
        auto& inventory = Service<IInventoryController>();
        const ItemSettingsID pass(item->GetSettings<VipTokenSetting>()->m_VipPassSettingId.GetGuid());
        const ItemPointer held = inventory.GetFirstItemByID(pass);
        const int tokens = inventory.GetItemsCountByID(item->GetSettingsID());
        if (status == ItemChangeStatus::DeleteItem && tokens == 0 && held)
            inventory.Consume(held->ItemUID(), 1);
        if (status != ItemChangeStatus::NewItem)
            return;
        if (tokens > 1)
            inventory.Consume(item->ItemUID(), 1); // one is as good as two
        else if (!held)
            inventory.ClaimReward({{pass}});
        else
            Service<IVipSystemService>().PassesChanged.tell(); // it lasts for good now
    }
};

const RegisterService<VipTokenService> Registered;

} // namespace
} // namespace Corvane
