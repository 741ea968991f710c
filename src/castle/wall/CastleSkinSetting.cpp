#include "castle/wall/CastleSkinSetting.h"

#include "settings/CheckedClass.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

namespace {

const NeededMembers<CastleSkinSetting> Needed{"m_Template", "m_CastleIcon", "m_CastleName"};

} // namespace

const ShopProductPriceTier* CastleSkinSetting::GetFirstPrice() const
{
    const ShopProductSettings* product
        = m_SkinShopProduct.IsEmpty() ? nullptr : m_SkinShopProduct.GetSettings();
    return product && !product->m_PriceTiers.empty() ? &product->m_PriceTiers.front() : nullptr;
}

} // namespace Corvane
