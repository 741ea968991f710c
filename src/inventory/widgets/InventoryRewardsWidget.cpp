#include "inventory/widgets/InventoryRewardsWidget.h"

#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

eng::Task<> InventoryRewardsWidget::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    if (!m_LoadFromDataDelivery)
        return eng::finished();
    const auto* reward = dataDelivery.Get<RewardInfo>();
    ShowRewards(reward ? *reward : RewardInfo());
    m_Held = Service<CurrencyFlyoverService>().Hold(reward ? reward->Rewards : ItemList());
    return eng::finished();
}

void InventoryRewardsWidget::OnHide(bool stayOnStack, bool)
{
    if (!stayOnStack)
        Service<CurrencyFlyoverService>().LetFly(m_Held, object().position());
}

void InventoryRewardsWidget::LoadRewards(const ItemList& rewards)
{
    RewardInfo shown;
    shown.Rewards = rewards;
    ShowRewards(shown);
}

void InventoryRewardsWidget::ShowRewards(const RewardInfo& reward)
{
    ItemList lost = reward.LostRewards;
    std::erase_if(lost, [](const InventoryItemCreateData& item) { return !item.Sid.IsValid(); });
    const size_t got = reward.Rewards.size(), count = got + lost.size();
    object().setActive(count > 0);
    if (count == 0)
        return;
    const std::vector<ItemSlotWidget*> slots
        = PopulateChildWidgets(*m_RewardContent, *m_RewardSlots, count, Widgets(), Surplus::Destroy);
    for (size_t i = 0; i < got; ++i)
        slots[i]->SetItem(
            reward.Rewards[i], i < reward.RewardInventoryUids.size() ? reward.RewardInventoryUids[i] : -1);
    for (size_t i = got; i < count; ++i) {
        slots[i]->SetItem(lost[i - got]);
        slots[i]->SetLost(true);
    }
}

} // namespace Corvane
