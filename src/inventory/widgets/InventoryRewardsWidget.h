#pragma once

#include "inventory/CurrencyFlyoverService.h"
#include "inventory/RewardInfo.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A row of everything that a reward has brought, and of what was lost. It flies into its counters when the
/// screen closes.
class InventoryRewardsWidget final : public ScreenWidget {
    DESCRIBED(InventoryRewardsWidget, ScreenWidget)
    FIELD(bool, m_LoadFromDataDelivery) = true; // the RewardInfo that the screen is shown with
    FIELD(eng::Handle<eng::Object>, m_RewardContent); // where the slots are
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlots); // what each of them is a copy of

public:
    void LoadRewards(const ItemList& rewards); // none hide it

private:
    void ShowRewards(const RewardInfo& reward);
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool isOnTop) override;
    void OnHide(bool stayOnStack, bool isOnTop) override;
    void OnCleanUp(bool) override { m_Held = nullptr; } // it may have been closed under another screen

    CurrencyFlyoverService::Held m_Held;
    bool m_IsNew = false; // what was won pops up when the screen is there
};

} // namespace Corvane
