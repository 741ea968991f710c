#include "castle/buildings/VendorUpgradeWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The next level of a building whose own page has no room for it.
class BuildingUpgradeScreen final : public SimpleScreen {
    DESCRIBED(BuildingUpgradeScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<VendorUpgradeWidget>, m_Upgrade);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const ResourcesVendorSettingId& vendor = dataDelivery.Require<ResourceVendorScreenData>()->Vendor;
        m_NameText->SetText(vendor->m_ResourceName.GetTranslation());
        m_Upgrade->SetVendor(vendor);
        return eng::finished();
    }
};

} // namespace Corvane
