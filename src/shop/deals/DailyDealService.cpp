#include "shop/deals/DailyDealService.h"

#include "engine/data/Weighted.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<DailyDealService> Registered;

} // namespace

void DailyDealService::OnStart(IContext& context)
{
    m_Data = context.UserData().Require<DailyDealsData>();
    Service<IPurchaseService>().Delivered.add({this, &DailyDealService::OnDelivered});
}

void DailyDealService::UpdateVendor(const DailyDealVendorSettingId& vendor)
{
    DailyDealVendorData& data = m_Data->ChangeVendor(vendor);
    const eng::DateTime now = Service<ITimeService>().Now();
    const ITimeCondition* resetTime = vendor->GetResetTime();
    if (!resetTime)
        return;
    if (!data.m_EndTime.IsOver(now, resetTime->GetWindow(now + Journey, Context()).End))
        return;
    data.m_EndTime = resetTime->GetWindow(now, Context()).End;
    data.m_Changes.Paid = 0;
    Service<IPurchaseService>().SetProductPriceTier(vendor->RerollShopProduct, 0, data.m_EndTime);
    RefreshShopProducts(data);
}

void DailyDealService::OnDelivered(const ShopProductSettingsId& product)
{
    for (DailyDealVendorData& vendor : m_Data->m_VendorData)
        if (vendor.m_VendorSettingId.IsValid(Report::Silent)
            && vendor.m_VendorSettingId->RerollShopProduct == product) {
            ++vendor.m_Changes.Paid;
            RefreshShopProducts(vendor);
        }
}

void DailyDealService::RefreshShopProducts(DailyDealVendorData& vendor)
{
    const DailyDealVendorSetting& settings = *vendor.m_VendorSettingId;
    const double days = (Service<ITimeService>().Now() - settings.m_FirstEventDate).totalDays();
    const int weekIndex = std::max(eng::cut<int>(days), 0) / 7 + vendor.m_Changes.Paid;
    vendor.m_CurrentProducts.clear();
    for (const DailyDealTier& tier : settings.DailyDealTier) {
        const ShopProductSettingsId product = GetValidShopProduct(tier, weekIndex);
        if (product.IsEmpty())
            continue;
        Service<IPurchaseService>().SetProductPriceTier(
            product, 0, vendor.m_EndTime); // one that was bought is back
        vendor.m_CurrentProducts.push_back(product);
    }
    m_Data->Save();
}

/// That of today; if there is none, that of the same day in a later week.
ShopProductSettingsId DailyDealService::GetValidShopProduct(const DailyDealTier& tier, int weekIndex) const
{
    const size_t weeks = tier.Rotation.size();
    for (size_t i = 0; i < weeks; ++i) {
        const DailyDealRotation& week = tier.Rotation[(static_cast<size_t>(weekIndex) + i) % weeks];
        const ShopProductSettingsId product = Pick(week.GetItem(Service<ITimeService>().Now().weekday()));
        if (!product.IsEmpty())
            return product;
    }
    return {};
}

ShopProductSettingsId DailyDealService::Pick(const std::vector<DealProduct>& products) const
{
    eng::Weighted<ShopProductSettingsId> valid;
    for (const DealProduct& product : products)
        if (IsTrue(product.ActivationCondition.get(), Context())
            && Service<IPurchaseService>().IsOffered(product.ShopProduct))
            valid.add(product.ShopProduct, static_cast<double>(product.Weight));
    const ShopProductSettingsId* picked = valid.pick();
    return picked ? *picked : ShopProductSettingsId();
}

eng::DateTime DailyDealService::GetVendorEndTime(const DailyDealVendorSettingId& vendor) const
{
    return m_Data->GetVendor(vendor).m_EndTime;
}

std::vector<ShopProductSettingsId> DailyDealService::GetCurrentShopProducts(
    const DailyDealVendorSettingId& vendor) const
{
    return KnownIds(m_Data->GetVendor(vendor).m_CurrentProducts);
}

} // namespace Corvane
