#include "castle/buildings/TavernRoom.h"
#include "castle/buildings/VendorScreen.h"
#include "engine/ui/Rectangle.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// The tavern: each finished meal stands on the shelf and can be taken.
class TavernScreen final : public VendorScreen {
    DESCRIBED(TavernScreen, VendorScreen)
    FIELD(eng::AssetRef<TavernRoom>, m_Room);
    FIELD(eng::Handle<TextHandler>, m_StorageText);
    FIELD(eng::Handle<TextHandler>, m_SumText); // of all that stands there
    FIELD(eng::Handle<GuiButton>, m_UpgradeScreenButton); // below the highest level
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // there
    eng::Handle<TavernRoom> m_OpenRoom;

    void Initialize(IContext& context) override
    {
        VendorScreen::Initialize(context);
        m_UpgradeScreenButton->SetListener({this, &TavernScreen::OnUpgradeScreen});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (!m_OpenRoom)
            m_OpenRoom = &AddToWorld(*m_Room);
        return VendorScreen::OnSetupBeforeShow(dataDelivery);
    }

    void Refresh() override
    {
        VendorScreen::Refresh();
        const ResourceVendorData& vendor = Buildings().GetVendor(Vendor());
        const int finished = vendor.CountFinished();
        const bool canRise = vendor.m_VendorLevel < Vendor()->GetMaxLevel();
        m_UpgradeScreenButton->object().setActive(canRise);
        m_MaxLevelGroup->setActive(!canRise);
        m_OpenRoom->Show(finished, vendor.InProgress() != nullptr);
        m_StorageText->SetText(
            std::to_string(finished) + "/" + std::to_string(vendor.Level().StorageCapacity));
        m_SumText->SetText("+" + std::to_string(finished * Buildings().GetVendorResource(Vendor()).Count));
    }

    /// The places stay below what stands there, however wide the window is.
    void OnUpdate(float, bool) override
    {
        const ResourceVendorData& vendor = Buildings().GetVendor(Vendor());
        if (vendor.InProgress())
            Places()[static_cast<size_t>(vendor.CountFinished())]->SetProgress(
                vendor.GetPieceProgress(Service<ITimeService>().UtcNow()));
        for (size_t i = 0; i < Places().size(); ++i) {
            auto& place = eng::Rectangle::require(Places()[i]->object());
            const auto& parent = eng::Rectangle::require(*Places()[i]->object().parent());
            if (const std::optional<eng::Vec2> at = parent.toLocal(m_OpenRoom->OnScreen(i)))
                place.setPosition(*at);
        }
    }

    void OnUpgradeScreen()
    {
        ResourceVendorScreenData data;
        data.Vendor = Vendor();
        Service<ISceneryService>().Show(Vendor()->m_UpgradeScreen, {data});
    }
};

} // namespace Corvane
