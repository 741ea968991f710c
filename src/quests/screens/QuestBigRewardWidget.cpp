#include "quests/screens/QuestBigRewardWidget.h"

#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

void QuestBigRewardSlotWidget::SetReward(const QuestVendor& vendor, size_t index)
{
    m_Index = index;
    const RewardStep& step = vendor.Settings().Rewards[index];
    const InventoryItemCreateData& reward = step.Rewards.front();
    const bool canClaim = vendor.CanClaimBigReward(index), isClaimed = vendor.IsBigRewardClaimed(index);
    m_Reward->SetItem(reward);
    if (reward.Count == 1 || isClaimed)
        m_Reward->SetCount(0);
    m_QuestCurrencyCount->SetText(std::to_string(step.Goal));
    m_CanClaim->setActive(canClaim);
    m_Claimed->setActive(isClaimed);
    m_ClaimButton->setInteractable(canClaim);
}

void QuestBigRewardWidget::Initialize(IContext&)
{
    Service<CurrencyFlyoverService>().Changed.add({this, &QuestBigRewardWidget::ShowProgress});
    for (const auto& slot : m_QuestRewardSlotWidgets)
        slot->Clicked.add({this, &QuestBigRewardWidget::OnClicked});
}

void QuestBigRewardWidget::SetVendor(const QuestVendor& vendor)
{
    const QuestSystemVendorSetting& settings = vendor.Settings();
    m_Vendor = settings.Rewards.empty() ? nullptr : &vendor;
    object().setActive(m_Vendor);
    if (!m_Vendor)
        return Service<CurrencyFlyoverService>().RemoveTarget(m_BigCurrencyImage->object());
    const ItemSettingsID currency(settings.BigRewardCurrency.GetGuid());
    eng::detach(LoadSprite(m_BigCurrencyImage, currency->ItemIcon()));
    Service<CurrencyFlyoverService>().AddTarget(currency, m_BigCurrencyImage->object());
    ShowProgress();
    for (size_t i = 0; i < m_QuestRewardSlotWidgets.size(); ++i) {
        m_QuestRewardSlotWidgets[i]->object().setActive(i < settings.Rewards.size());
        if (i < settings.Rewards.size())
            m_QuestRewardSlotWidgets[i]->SetReward(vendor, i);
    }
}

void QuestBigRewardWidget::ShowProgress()
{
    if (!m_Vendor)
        return;
    const QuestSystemVendorSetting& settings = m_Vendor->Settings();
    const int amount = Service<IInventoryController>().GetItemsCountByID(
                           ItemSettingsID(settings.BigRewardCurrency.GetGuid()))
        - Service<CurrencyFlyoverService>().GetFlying(m_BigCurrencyImage->object());
    m_QuestCurrencyCount->SetText(std::to_string(amount));
    const float used = static_cast<float>(settings.Rewards.size())
        / static_cast<float>(m_QuestRewardSlotWidgets.size()); // of the bar: its places are fixed
    m_ProgressBar->SetProgress(settings.Bar().Fill(amount) * used);
}

void QuestBigRewardWidget::OnHide(bool, bool)
{
    Service<CurrencyFlyoverService>().RemoveTarget(m_BigCurrencyImage->object());
}

} // namespace Corvane
