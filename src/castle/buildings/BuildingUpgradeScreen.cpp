#include "castle/buildings/VendorUpgradeWidget.h"
#include "core/ui/ImageExtensions.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The next level of a building whose own page has no room for it. It closes when the works end, so that the
/// level after that isn't offered under the finger that has just paid.
class BuildingUpgradeScreen final : public SimpleScreen {
    DESCRIBED(BuildingUpgradeScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<VendorUpgradeWidget>, m_Upgrade);
    ResourcesVendorSettingId m_Vendor;
    bool m_IsInWorks = false;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Vendor = dataDelivery.Require<ResourceVendorScreenData>()->Vendor;
        eng::detach(LoadSprite(m_Icon, m_Vendor->m_Icon));
        const int level = Service<ResourcesSystemService>().GetVendor(m_Vendor).m_VendorLevel;
        m_NameText->SetText(
            m_Vendor->m_ResourceName.GetTranslation() + " · " + m_LevelTerm.GetTranslationFormatted(level));
        m_Upgrade->SetVendor(m_Vendor);
        m_IsInWorks = false;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<ResourcesSystemService>().Changed, {this, &BuildingUpgradeScreen::CloseAfterWorks});
    }
    void CloseAfterWorks()
    {
        const bool isInWorks = Service<ResourcesSystemService>().GetVendor(m_Vendor).m_UpgradeInProgress;
        if (std::exchange(m_IsInWorks, isInWorks) && !isInWorks)
            eng::detach(Service<ISceneryService>().Close(m_Vendor->m_UpgradeScreen));
    }
};

} // namespace Corvane
