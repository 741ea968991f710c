#include "castle/buildings/ResourcesSystemService.h"
#include "castle/hub/CastleShowcase.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/tooltips/Tooltip.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// A building on the hub: lets the scene show how it stands, and leads to its page.
class ResourceVendorScreenButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ResourceVendorScreenButtonWidget, ScreenWidget)
    FIELD(ResourcesVendorSettingId, m_VendorSettingId);
    FIELD(int, m_Place) = 0; // of the scene's places for buildings
    FIELD(eng::Handle<GuiButton>, m_Button);
    // One of these is shown.
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<eng::Object>, m_BuildGroup);
    FIELD(eng::Handle<eng::Image>, m_BuildIcon); // what it will make
    FIELD(eng::Handle<eng::Object>, m_BuildingGroup);
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Image>, m_ResourceIcon);
    FIELD(eng::Handle<TextHandler>, m_LvlValueText);
    FIELD(eng::Handle<ProgressBarWidget>, m_StorageBar); // how near the next piece is
    FIELD(eng::Handle<TextHandler>, m_StorageText);
    FIELD(eng::Handle<eng::Object>, m_FullGroup); // nothing more fits into its store
    FIELD(eng::Handle<eng::Object>, m_UpgradeGroup); // its next level can be built, whatever it costs
    FIELD(eng::Handle<eng::Object>, m_Notification);

    void Initialize(IContext&) override
    {
        m_Button->SetListener({this, &ResourceVendorScreenButtonWidget::OnButtonClick});
    }
    void OnShow(bool) override
    {
        Follow(Service<ResourcesSystemService>().Changed,
            {this, &ResourceVendorScreenButtonWidget::UpdateVendor});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        UpdateVendor();
        return eng::finished();
    }

    void UpdateVendor()
    {
        const ResourceVendorData& vendor = Service<ResourcesSystemService>().GetVendor(m_VendorSettingId);
        const ResourceVendorState state = vendor.m_State;
        m_Button->object().setActive(state != ResourceVendorState::Locked
            || IsTrue(m_VendorSettingId->m_AnnouncedCondition.get(), Context()));
        m_LockedGroup->setActive(state == ResourceVendorState::Locked);
        m_BuildGroup->setActive(state == ResourceVendorState::Build);
        m_BuildingGroup->setActive(state == ResourceVendorState::Building);
        m_ActiveGroup->setActive(state == ResourceVendorState::Active);
        m_TimerWidget->SetEndTime(vendor.m_TimeLeft);
        for (const eng::Handle<eng::Image>& icon : {m_BuildIcon, m_ResourceIcon})
            eng::detach(LoadSprite(icon, m_VendorSettingId->m_GeneratedResource->m_Icon));
        m_LvlValueText->SetText(std::to_string(vendor.m_VendorLevel));
        const int pieces = vendor.CountFinished(), places = vendor.Level().StorageCapacity;
        m_StorageText->SetText(eng::format("{0}/{1}", pieces, places));
        m_FullGroup->setActive(vendor.IsFullOfCharged());
        m_UpgradeGroup->setActive(state == ResourceVendorState::Active && !vendor.m_UpgradeInProgress
            && vendor.m_VendorLevel < m_VendorSettingId->GetMaxLevel()
            && Service<ResourcesSystemService>().IsStageReached(m_VendorSettingId));
        m_Notification->setActive(Service<ResourcesSystemService>().HasNotification(m_VendorSettingId));
        eng::detach(Service<CastleShowcase>().ShowBuilding(static_cast<size_t>(m_Place), ModelFor(vendor)));
    }
    void OnUpdate(float, bool) override
    {
        m_StorageBar->SetFillAmount(Service<ResourcesSystemService>()
                .GetVendor(m_VendorSettingId)
                .GetPieceProgress(Service<ITimeService>().UtcNow()));
    }
    const eng::AssetAddress& ModelFor(const ResourceVendorData& vendor) const
    {
        if (vendor.m_State == ResourceVendorState::Building || vendor.m_UpgradeInProgress)
            return m_VendorSettingId->m_UpgradeVisualAsset;
        return vendor.m_State == ResourceVendorState::Active ? m_VendorSettingId->m_VisualAsset
                                                             : m_VendorSettingId->m_SiteAsset;
    }

    void OnButtonClick()
    {
        const ResourceVendorState state
            = Service<ResourcesSystemService>().GetVendor(m_VendorSettingId).m_State;
        ResourceVendorScreenData data;
        data.Vendor = m_VendorSettingId;
        auto& sceneries = Service<ISceneryService>();
        if (state == ResourceVendorState::Build)
            sceneries.Show(m_VendorSettingId->m_BuildScreen, {data});
        else if (state == ResourceVendorState::Active)
            sceneries.Show(m_VendorSettingId->m_ScenerySettingId, {data});
        else if (state == ResourceVendorState::Locked)
            ShowLocked();
    }
    void ShowLocked() const
    {
        TooltipScreenSceneryData told;
        told.Title = m_VendorSettingId->m_ResourceName.GetTranslation();
        told.Text = m_VendorSettingId->m_LockedText.GetTranslation();
        told.Anchor = &eng::Rectangle::require(m_Button->object());
        ShowTooltip(Context(), std::move(told));
    }
};

} // namespace Corvane
