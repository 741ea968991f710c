#include "castle/buildings/VendorScreen.h"

#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void VendorScreen::Initialize(IContext&)
{
    m_ClaimAllButton->SetListener({this, &VendorScreen::ClaimAll});
}

eng::Task<> VendorScreen::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    if (const auto* data = dataDelivery.Get<ResourceVendorScreenData>())
        m_Vendor = data->Vendor;
    m_Places.clear();
    Refresh();
    return eng::finished();
}

/// As many as the highest level has, and more for a building that holds more: numbers may have changed since.
void VendorScreen::MakePlaces()
{
    const size_t capacity
        = static_cast<size_t>(m_Vendor->GetUpgradeData(m_Vendor->GetMaxLevel()).StorageCapacity);
    const size_t wanted
        = std::max(capacity, Service<ResourcesSystemService>().GetVendor(m_Vendor).m_Resources.size());
    if (m_Places.size() == wanted)
        return;
    m_Places = PopulateChildWidgets(*m_Content, *m_WidgetTemplate, wanted, Widgets(), Surplus::Hide);
    for (ResourceItemWidget* place : m_Places) {
        place->SetKind(m_Vendor->m_GeneratedResource);
        place->ClaimClicked.clear();
        place->ClaimClicked.add({this, &VendorScreen::Claim});
    }
}

void VendorScreen::OnShow(bool)
{
    Follow(Service<ResourcesSystemService>().Changed, {this, &VendorScreen::Refresh});
    Service<ResourcesSystemService>().SetSeen(m_Vendor);
}

void VendorScreen::Refresh()
{
    MakePlaces();
    const ResourceVendorData& vendor = Service<ResourcesSystemService>().GetVendor(m_Vendor);
    m_NameText->SetText(m_Vendor->m_ResourceName.GetTranslation());
    m_LevelText->SetText(m_LevelTerm.GetTranslationFormatted(vendor.m_VendorLevel));
    m_ClaimAllButton->setInteractable(vendor.CountFinished() > 0);
    const InventoryItemCreateData holds = Service<ResourcesSystemService>().GetVendorResource(m_Vendor);
    for (size_t i = 0; i < m_Places.size(); ++i)
        if (i < vendor.m_Resources.size())
            m_Places[i]->SetResource(&vendor.m_Resources[i], holds);
        else if (static_cast<int>(i) < vendor.Level().StorageCapacity)
            m_Places[i]->SetResource(nullptr, holds);
        else
            m_Places[i]->SetLocked();
}

void VendorScreen::Claim(ResourceItemWidget& place)
{
    const auto index = static_cast<size_t>(std::ranges::find(m_Places, &place) - m_Places.begin());
    Service<CurrencyFlyoverService>().Gain(
        Service<ResourcesSystemService>().ClaimResource(m_Vendor, index), place.object().position());
}

void VendorScreen::ClaimAll()
{
    const int count = Service<ResourcesSystemService>().GetVendor(m_Vendor).CountFinished();
    const auto places = m_Places; // claiming may leave fewer
    for (InventoryItemCreateData reward :
        Service<ResourcesSystemService>().ClaimResources(m_Vendor).Rewards) {
        reward.Count /= std::max(count, 1); // from each place its own
        for (int i = 0; i < count; ++i)
            Service<CurrencyFlyoverService>().Gain(
                reward, places[static_cast<size_t>(i)]->object().position());
    }
}

} // namespace Corvane
