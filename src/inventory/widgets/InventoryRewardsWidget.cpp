#include "inventory/widgets/InventoryRewardsWidget.h"

#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

eng::Task<> InventoryRewardsWidget::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    if (m_LoadFromDataDelivery) {
        const auto* reward = dataDelivery.Get<RewardInfo>();
        LoadRewards(reward ? reward->Rewards : ItemList());
    }
    return eng::finished();
}

void InventoryRewardsWidget::LoadRewards(const ItemList& rewards)
{
    object().setActive(!rewards.empty());
    if (rewards.empty())
        return;
    const std::vector<ItemSlotWidget*> slots
        = PopulateChildWidgets(*m_RewardContent, *m_RewardSlots, rewards.size(), Widgets(), Surplus::Destroy);
    for (size_t i = 0; i < rewards.size(); ++i)
        slots[i]->SetItem(rewards[i]);
}

} // namespace Corvane
