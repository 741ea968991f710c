#pragma once

#include "castle/buildings/ResourcesSystemService.h"
#include "core/ui/TextHandler.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

class ICastleService;
class ITimeService;

/// What a building's next level brings, what it costs, and how long the works still take.
class VendorUpgradeWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(VendorUpgradeWidget, ScreenWidget)
    // One of these is shown, none at the highest level.
    FIELD(eng::Handle<eng::Object>, m_UpgradeAvailableGroup);
    FIELD(eng::Handle<eng::Object>, m_UpgradeNotAvailableGroup);
    FIELD(eng::Handle<eng::Object>, m_UpgradeInProgressGroup);
    FIELD(eng::Handle<TextHandler>, m_UpgradeText);
    FIELD(LocalizedTermId, m_UpgradeTerm); // {0}: places, {1}: the time of a piece, {2}: of the works
    FIELD(LocalizedTermId, m_GiftTerm); // follows it when a piece comes with that level
    FIELD(LocalizedTermId, m_MaxLevelTerm);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<TextHandler>, m_UnlockStageText);
    FIELD(LocalizedTermId, m_UnlockStageTerm); // {0}: the stage to be cleared
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // to the end of the upgrade
    FIELD(eng::Handle<PriceListWidget>, m_FinishPrice);
    FIELD(eng::Handle<GuiButton>, m_FinishButton);

public:
    void SetVendor(const ResourcesVendorSettingId& vendor);

private:
    std::string DescribeNext(const ResourceVendorData& vendor) const;
    void Initialize(IContext& context) override;
    void OnShow(bool isOnTop) override;
    void OnUpdate(float time, bool isOnTop) override;
    void Refresh();
    void OnUpgrade() { m_Price->Pay({this, &VendorUpgradeWidget::Upgrade}); }
    void Upgrade() { Service<ResourcesSystemService>().UpgradeVendor(m_Vendor); }
    void OnFinishUpgrade() { m_FinishPrice->Pay({this, &VendorUpgradeWidget::FinishUpgrade}); }
    void FinishUpgrade() { Service<ResourcesSystemService>().FinishUpgrade(m_Vendor); }

    ResourcesVendorSettingId m_Vendor;
    int m_ShownFinishPrice = 0; // falls with the time that is left
};

} // namespace Corvane
