#include "castle/buildings/ResourcesSystemService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Tells what a building is good for, and lets the player build it.
class BuildMineScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BuildMineScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<TextHandler>, m_TimeText);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_BuildButton);
    ResourcesVendorSettingId m_Vendor;

    void Initialize(IContext&) override
    {
        m_BuildButton->SetListener({this, &BuildMineScreen::AskToBuild});
        m_Price->Changed.add({this, &BuildMineScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Vendor = dataDelivery.Require<ResourceVendorScreenData>()->Vendor;
        eng::detach(LoadSprite(m_Icon, m_Vendor->m_Icon));
        m_NameText->SetText(m_Vendor->m_ResourceName.GetTranslation());
        m_DescriptionText->SetText(m_Vendor->m_Description.GetTranslation());
        m_TimeText->SetText(Service<ITimeService>().GetLocalizedTime(m_Vendor->m_BuildingTime));
        m_Price->SetPrice(PriceOf(m_Vendor->m_BuildCost));
        Service<ResourcesSystemService>().SetSeen(m_Vendor);
        Refresh();
        return eng::finished();
    }
    void Refresh() { m_BuildButton->setInteractable(Service<ResourcesSystemService>().CanBuild(m_Vendor)); }

    void AskToBuild() { m_Price->Pay({this, &BuildMineScreen::OnBuildButton}); }
    void OnBuildButton()
    {
        if (Service<ResourcesSystemService>().BuildVendor(m_Vendor))
            eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

} // namespace Corvane
