#include "castle/buildings/VendorUpgradeWidget.h"

#include "castle/ICastleService.h"
#include "framework/IContext.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

std::string Change(const std::string& now, const std::string& next)
{
    return now == next ? now : now + " → " + next;
}

} // namespace

void VendorUpgradeWidget::Initialize(IContext&)
{
    m_UpgradeButton->SetListener({this, &VendorUpgradeWidget::OnUpgrade});
    m_FinishButton->SetListener({this, &VendorUpgradeWidget::OnFinishUpgrade});
    m_Price->Changed.add({this, &VendorUpgradeWidget::Refresh});
}

void VendorUpgradeWidget::OnShow(bool)
{
    Follow(Service<ResourcesSystemService>().Changed, {this, &VendorUpgradeWidget::Refresh});
}

void VendorUpgradeWidget::OnUpdate(float, bool)
{
    const auto& buildings = Service<ResourcesSystemService>();
    if (!m_Vendor.IsEmpty() && buildings.GetVendor(m_Vendor).m_UpgradeInProgress
        && buildings.GetAccelerationCost(m_Vendor).Count != m_ShownFinishPrice)
        Refresh();
}

void VendorUpgradeWidget::SetVendor(const ResourcesVendorSettingId& vendor)
{
    m_Vendor = vendor;
}

std::string VendorUpgradeWidget::DescribeNext(const ResourceVendorData& vendor) const
{
    const ResourceVendorUpgradeData& now = vendor.Level();
    const ResourceVendorUpgradeData& next = m_Vendor->GetUpgradeData(vendor.m_VendorLevel + 1);
    const auto timeOf = [this](eng::TimeSpan span) { return Service<ITimeService>().GetLocalizedTime(span); };
    return m_UpgradeTerm.GetTranslationFormatted(
               Change(std::to_string(now.StorageCapacity), std::to_string(next.StorageCapacity)),
               Change(timeOf(now.GenerationDuration), timeOf(next.GenerationDuration)),
               timeOf(now.UpgradeDuration))
        + (next.Reward ? " " + m_GiftTerm.GetTranslation() : "");
}

void VendorUpgradeWidget::Refresh()
{
    const ResourceVendorData& vendor = Service<ResourcesSystemService>().GetVendor(m_Vendor);
    const bool canRise = vendor.m_VendorLevel < m_Vendor->GetMaxLevel();
    const bool isReached = Service<ResourcesSystemService>().IsStageReached(m_Vendor);
    m_UpgradeInProgressGroup->setActive(vendor.m_UpgradeInProgress);
    m_UpgradeNotAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && !isReached);
    m_UpgradeAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && isReached);
    m_UpgradeText->SetText(canRise ? DescribeNext(vendor) : m_MaxLevelTerm.GetTranslation());
    if (vendor.m_UpgradeInProgress) {
        m_TimerWidget->SetEndTime(vendor.m_TimeLeft);
        const InventoryItemCreateData price = Service<ResourcesSystemService>().GetAccelerationCost(m_Vendor);
        m_ShownFinishPrice = price.Count;
        m_FinishPrice->SetPrice({price});
    } else if (canRise && isReached) {
        m_Price->SetPrice(PriceOf(vendor.Level().Cost));
        m_UpgradeButton->setInteractable(Service<ResourcesSystemService>().CanUpgrade(m_Vendor));
    } else if (canRise) {
        m_UnlockStageText->SetText(m_UnlockStageTerm.GetTranslationFormatted(
            Service<ICastleService>().GetStageNumber(vendor.Level().StageCondition)));
    }
}

} // namespace Corvane
