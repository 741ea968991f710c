#pragma once

#include "castle/buildings/ResourceItemWidget.h"
#include "castle/buildings/ResourcesSystemService.h"
#include "castle/buildings/VendorUpgradeWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

class CurrencyFlyoverService;

/// The page of one building; whoever opens it tells which one.
class VendorScreen : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(VendorScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ResourceItemWidget>, m_WidgetTemplate);
    FIELD(eng::Handle<GuiButton>, m_ClaimAllButton);

protected:
    void Initialize(IContext& context) override;
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override;
    void OnShow(bool isOnTop) override;
    virtual void Refresh();

    ResourcesSystemService& Buildings() const { return Service<ResourcesSystemService>(); }
    const ResourcesVendorSettingId& Vendor() const { return m_Vendor; }
    const std::vector<ResourceItemWidget*>& Places() const { return m_Places; } // one for each piece, or more

private:
    void MakePlaces();
    void Claim(ResourceItemWidget& place);
    void ClaimAll();

    ResourcesVendorSettingId m_Vendor;
    std::vector<ResourceItemWidget*> m_Places;
};

} // namespace Corvane
