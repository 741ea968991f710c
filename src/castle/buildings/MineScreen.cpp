#include "castle/ICastleService.h"
#include "castle/buildings/ResourcesSystemService.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

ENUMERATION(ResourceStatus, None, InActive, InProgress, Active)

/// A place in the store of a building.
class MineResourceItemWidget final : public ScreenWidget {
    DESCRIBED(MineResourceItemWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup); // a piece waits here
    FIELD(eng::Handle<eng::Object>, m_InProgressGroup); // the next one will
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // a higher level has it

public:
    void SetStatus(ResourceStatus status)
    {
        m_ActiveGroup->setActive(status == ResourceStatus::Active);
        m_InProgressGroup->setActive(status == ResourceStatus::InProgress);
        m_EmptyGroup->setActive(status == ResourceStatus::InActive);
        m_LockedGroup->setActive(status == ResourceStatus::None);
    }
};

/// What a building has made, and its next level.
class MineScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(MineScreen, SimpleScreen)
    FIELD(ResourcesVendorSettingId, m_VendorSettingId);
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<MineResourceItemWidget>, m_WidgetTemplate);
    FIELD(eng::Handle<TimerWidget>, m_NextTimerWidget); // to the next piece
    FIELD(eng::Handle<GuiButton>, m_ClaimAllButton);
    // One of these is shown, none at the highest level.
    FIELD(eng::Handle<eng::Object>, m_UpgradeAvailableGroup);
    FIELD(eng::Handle<eng::Object>, m_UpgradeNotAvailableGroup);
    FIELD(eng::Handle<eng::Object>, m_UpgradeInProgressGroup);
    FIELD(eng::Handle<TextHandler>, m_UpgradeText);
    FIELD(LocalizedTermId, m_UpgradeTerm); // {0}: places, {1}: the time of a piece
    FIELD(LocalizedTermId, m_MaxLevelTerm);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<TextHandler>, m_UnlockStageText);
    FIELD(LocalizedTermId, m_UnlockStageTerm); // {0}: the stage to be cleared
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // to the end of the upgrade
    FIELD(eng::Handle<PriceListWidget>, m_FinishPrice);
    FIELD(eng::Handle<GuiButton>, m_FinishButton);

    ResourcesSystemService* m_Buildings = nullptr;
    const ICastleService* m_CastleService = nullptr;
    const ITimeService* m_TimeService = nullptr;

    void Initialize(IContext& context) override
    {
        m_Buildings = context.Services().Require<ResourcesSystemService>();
        m_CastleService = context.Services().Require<ICastleService>();
        m_TimeService = context.Services().Require<ITimeService>();
        m_ClaimAllButton->SetListener({this, &MineScreen::ClaimAll});
        m_UpgradeButton->SetListener({this, &MineScreen::OnUpgrade});
        m_FinishButton->SetListener({this, &MineScreen::OnFinishUpgrade});
    }

    void OnShow(bool) override { Follow(m_Buildings->Changed, {this, &MineScreen::Refresh}); }

    void Refresh()
    {
        const ResourceVendorData& vendor = m_Buildings->GetVendor(m_VendorSettingId);
        m_NameText->SetText(m_VendorSettingId->m_ResourceName.GetTranslation());
        m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(vendor.m_VendorLevel));
        m_NextTimerWidget->SetEndTime(vendor.m_NextTime);
        m_ClaimAllButton->setInteractable(vendor.m_Ready > 0);
        ShowStore(vendor);
        ShowUpgrade(vendor);
    }

    void ShowStore(const ResourceVendorData& vendor)
    {
        const int places
            = m_VendorSettingId->GetUpgradeData(m_VendorSettingId->GetMaxLevel()).StorageCapacity;
        const int capacity = m_VendorSettingId->GetUpgradeData(vendor.m_VendorLevel).StorageCapacity;
        int place = 0;
        for (MineResourceItemWidget* widget : PopulateChildWidgets(
                 *m_Content, *m_WidgetTemplate, static_cast<size_t>(places), Widgets(), Surplus::Hide)) {
            widget->SetStatus(place >= capacity ? ResourceStatus::None
                    : place < vendor.m_Ready    ? ResourceStatus::Active
                    : place == vendor.m_Ready   ? ResourceStatus::InProgress
                                                : ResourceStatus::InActive);
            ++place;
        }
    }

    void ShowUpgrade(const ResourceVendorData& vendor)
    {
        const ResourceVendorUpgradeData& level = m_VendorSettingId->GetUpgradeData(vendor.m_VendorLevel);
        const ResourceVendorUpgradeData& next = m_VendorSettingId->GetUpgradeData(vendor.m_VendorLevel + 1);
        const bool canRise = vendor.m_VendorLevel < m_VendorSettingId->GetMaxLevel();
        const bool isReached = m_Buildings->IsStageReached(m_VendorSettingId);
        m_UpgradeInProgressGroup->setActive(vendor.m_UpgradeInProgress);
        m_UpgradeNotAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && !isReached);
        m_UpgradeAvailableGroup->setActive(canRise && !vendor.m_UpgradeInProgress && isReached);
        m_UpgradeText->SetText(canRise ? m_UpgradeTerm.GetTranslationFormatted(next.StorageCapacity,
                                             m_TimeService->GetLocalizedTime(next.GenerationDuration))
                                       : m_MaxLevelTerm.GetTranslation());
        if (vendor.m_UpgradeInProgress) {
            m_TimerWidget->SetEndTime(vendor.m_TimeLeft);
            m_FinishPrice->SetPrice({m_Buildings->GetAccelerationCost(m_VendorSettingId)});
        } else if (canRise && isReached) {
            m_Price->SetPrice({level.Cost});
            m_UpgradeButton->setInteractable(m_Buildings->CanUpgrade(m_VendorSettingId));
        } else if (canRise) {
            m_UnlockStageText->SetText(m_UnlockStageTerm.GetTranslationFormatted(
                m_CastleService->GetStageNumber(level.StageCondition)));
        }
    }

    void ClaimAll() { m_Buildings->ClaimResources(m_VendorSettingId); }
    void OnUpgrade() { m_Price->Pay({this, &MineScreen::Upgrade}); }
    void Upgrade() { m_Buildings->UpgradeVendor(m_VendorSettingId); }
    void OnFinishUpgrade() { m_FinishPrice->Pay({this, &MineScreen::FinishUpgrade}); }
    void FinishUpgrade() { m_Buildings->FinishUpgrade(m_VendorSettingId); }
};

} // namespace Corvane
