#include "castle/wall/CastleSkinSetting.h"

#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

namespace {

const CheckedNumbers<CastleSkinSetting> Signed(NumberRange::AnySign, {"SortOrder"});
const NeededMembers<CastleSkinSetting> Needed{
    "m_Template", "m_CastleIcon", "m_CastleName", "m_ElementSettingId"};

} // namespace

const ShopProductPriceTier* CastleSkinSetting::GetFirstPrice() const
{
    const ShopProductSettings* product
        = m_SkinShopProduct.IsEmpty() ? nullptr : m_SkinShopProduct.GetSettings();
    return product && !product->m_PriceTiers.empty() ? &product->m_PriceTiers.front() : nullptr;
}

} // namespace Corvane
