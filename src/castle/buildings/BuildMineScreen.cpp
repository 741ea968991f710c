#include "castle/buildings/ResourcesSystemService.h"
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
    FIELD(ResourcesVendorSettingId, m_VendorSettingId);
    FIELD(eng::Handle<TextHandler>, m_NameText);
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<TextHandler>, m_TimeText);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_BuildButton);
    ResourcesSystemService* m_Buildings = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    const ITimeService* m_TimeService = nullptr;

    void Initialize(IContext& context) override
    {
        m_Buildings = context.Services().Require<ResourcesSystemService>();
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_TimeService = context.Services().Require<ITimeService>();
        m_BuildButton->SetListener({this, &BuildMineScreen::AskToBuild});
    }

    void OnShow(bool) override
    {
        m_NameText->SetText(m_VendorSettingId->m_ResourceName.GetTranslation());
        m_DescriptionText->SetText(m_VendorSettingId->m_Description.GetTranslation());
        m_TimeText->SetText(m_TimeService->GetLocalizedTime(m_VendorSettingId->m_BuildingTime));
        m_Price->SetPrice({m_VendorSettingId->m_BuildCost});
        m_BuildButton->setInteractable(m_Buildings->CanBuild(m_VendorSettingId));
    }

    void AskToBuild() { m_Price->Pay({this, &BuildMineScreen::OnBuildButton}); }
    void OnBuildButton()
    {
        if (m_Buildings->BuildVendor(m_VendorSettingId))
            eng::detach(m_SceneryService->CloseTopScenery());
    }
};

} // namespace Corvane
