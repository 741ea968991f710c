#include "inventory/widgets/InventoryRewardsWidget.h"

#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/PopIn.h"

namespace Corvane {

eng::Task<> InventoryRewardsWidget::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    if (!m_LoadFromDataDelivery)
        return eng::finished();
    const auto* reward = dataDelivery.Get<RewardInfo>();
    ShowRewards(reward ? *reward : RewardInfo());
    m_Held = Service<CurrencyFlyoverService>().Hold(reward ? reward->Rewards : ItemList());
    m_IsNew = true;
    return eng::finished();
}

void InventoryRewardsWidget::OnShow(bool)
{
    if (!std::exchange(m_IsNew, false))
        return;
    size_t number = 0;
    for (eng::Object* slot : m_RewardContent->children())
        if (slot->isActive())
            PopIn(*slot, number++);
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
    ItemList stacks, lost = reward.LostRewards;
    std::vector<std::pair<InventoryItemCreateData, int>> single; // with their uids
    for (size_t i = 0; i < reward.Rewards.size(); ++i)
        if (reward.Rewards[i].IsStackable())
            stacks.push_back(reward.Rewards[i]);
        else
            single.emplace_back(reward.Rewards[i],
                i < reward.RewardInventoryUids.size() ? reward.RewardInventoryUids[i] : -1);
    MergeStackableItems(stacks);
    MergeStackableItems(lost);
    const size_t count = stacks.size() + single.size() + lost.size();
    object().setActive(count > 0);
    if (count == 0)
        return;
    const std::vector<ItemSlotWidget*> slots
        = PopulateChildWidgets(*m_RewardContent, *m_RewardSlots, count, Widgets(), Surplus::Destroy);
    auto slot = slots.begin();
    for (const InventoryItemCreateData& item : stacks)
        (*slot++)->SetItem(item);
    for (const auto& [item, uid] : single)
        (*slot++)->SetItem(item, uid);
    for (const InventoryItemCreateData& item : lost) {
        (*slot)->SetItem(item);
        (*slot++)->SetLost(true);
    }
}

} // namespace Corvane
