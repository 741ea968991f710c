#include "castle/buildings/ResourcesSystemService.h"
#include "castle/hub/CastleShowcase.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// A building on the hub: lets the scene show how it stands, and leads to its page once it's unlocked.
class ResourceVendorScreenButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ResourceVendorScreenButtonWidget, ScreenWidget)
    FIELD(ResourcesVendorSettingId, m_VendorSettingId);
    FIELD(eng::Handle<GuiButton>, m_Button); // hidden while it's locked
    FIELD(ScenerySettingId, m_BuildScreen);
    FIELD(ScenerySettingId, m_VendorScenery);
    FIELD(eng::Handle<eng::Object>, m_BuildGroup);
    FIELD(eng::Handle<eng::Object>, m_BuildingGroup);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup);
    FIELD(eng::Handle<eng::Object>, m_Notification);
    ResourcesSystemService* m_Buildings = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    CastleShowcase* m_Showcase = nullptr;

    void Initialize(IContext& context) override
    {
        m_Buildings = context.Services().Require<ResourcesSystemService>();
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_Showcase = context.Services().Require<CastleShowcase>();
        m_Button->SetListener({this, &ResourceVendorScreenButtonWidget::OnButtonClick});
        m_Buildings->Changed.add({this, &ResourceVendorScreenButtonWidget::UpdateVendor});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        UpdateVendor();
        return eng::finished();
    }

    void UpdateVendor()
    {
        const ResourceVendorData& vendor = m_Buildings->GetVendor(m_VendorSettingId);
        const ResourceVendorState state = vendor.m_State;
        m_Button->object().setActive(state != ResourceVendorState::Locked);
        m_BuildGroup->setActive(state == ResourceVendorState::Build);
        m_BuildingGroup->setActive(state == ResourceVendorState::Building);
        m_ActiveGroup->setActive(state == ResourceVendorState::Active);
        m_Notification->setActive(m_Buildings->HasNotification(m_VendorSettingId));
        m_TimerWidget->SetEndTime(vendor.m_TimeLeft);
        eng::detach(
            m_Showcase->ShowBuilding(state == ResourceVendorState::Active ? m_VendorSettingId->m_VisualAsset
                    : state == ResourceVendorState::Building ? m_VendorSettingId->m_UpgradeVisualAsset
                                                             : m_VendorSettingId->m_SiteAsset));
    }

    void OnButtonClick()
    {
        const ResourceVendorState state = m_Buildings->GetVendor(m_VendorSettingId).m_State;
        if (state == ResourceVendorState::Build)
            m_SceneryService->Show(m_BuildScreen);
        else if (state == ResourceVendorState::Active)
            m_SceneryService->Show(m_VendorScenery);
    }
};

} // namespace Corvane
