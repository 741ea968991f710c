#include "castle/buildings/VendorUpgradeWidget.h"

#include "castle/ICastleService.h"
#include "framework/IContext.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

void VendorUpgradeWidget::Initialize(IContext& context)
{
    m_Buildings = context.Services().Require<ResourcesSystemService>();
    m_CastleService = context.Services().Require<ICastleService>();
    m_TimeService = context.Services().Require<ITimeService>();
    m_UpgradeButton->SetListener({this, &VendorUpgradeWidget::OnUpgrade});
    m_FinishButton->SetListener({this, &VendorUpgradeWidget::OnFinishUpgrade});
    m_Price->Changed.add({this, &VendorUpgradeWidget::Refresh});
}

void VendorUpgradeWidget::OnShow(bool)
{
    Follow(m_Buildings->Changed, {this, &VendorUpgradeWidget::Refresh});
}

void VendorUpgradeWidget::SetVendor(const ResourcesVendorSettingId& vendor)
{
    m_Vendor = vendor;
}

void VendorUpgradeWidget::Refresh()
{
    const ResourceVendorData& vendor = m_Buildings->GetVendor(m_Vendor);
    const ResourceVendorUpgradeData& next = m_Vendor->GetUpgradeData(vendor.m_VendorLevel + 1);
    const bool canRise = vendor.m_VendorLevel < m_Vendor->GetMaxLevel();
    const bool isReached = m_Buildings->IsStageReached(m_Vendor);
    m_UpgradeInProgressGroup->setActive(vendor.m_UpgradeInProgress);
    m_UpgradeNotAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && !isReached);
    m_UpgradeAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && isReached);
    m_UpgradeText->SetText(canRise ? m_UpgradeTerm.GetTranslationFormatted(next.StorageCapacity,
                                         m_TimeService->GetLocalizedTime(next.GenerationDuration))
                                   : m_MaxLevelTerm.GetTranslation());
    if (vendor.m_UpgradeInProgress) {
        m_TimerWidget->SetEndTime(vendor.m_TimeLeft);
        m_FinishPrice->SetPrice({m_Buildings->GetAccelerationCost(m_Vendor)});
    } else if (canRise && isReached) {
        m_Price->SetPrice({vendor.Level().Cost});
        m_UpgradeButton->setInteractable(m_Buildings->CanUpgrade(m_Vendor));
    } else if (canRise) {
        m_UnlockStageText->SetText(m_UnlockStageTerm.GetTranslationFormatted(
            m_CastleService->GetStageNumber(vendor.Level().StageCondition)));
    }
}

} // namespace Corvane
