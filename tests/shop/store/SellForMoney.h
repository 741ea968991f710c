#pragma once

#include "TestGame.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

/// A product for US$ 4.99 that the game and the store call by the same name.
inline ShopProductSettings& SellForMoney(TestGame& game, ShopSettingCollection& shop, const char* name,
    const InventoryItemCreateData& item, StoreProductType type)
{
    auto& product = game.Add<ShopProductSettings>(name, shop);
    product.ItemRewards = true;
    product.Rewards = {item};
    product.m_PriceTiers.resize(1);
    product.m_PriceTiers[0].Data = {static_cast<int>(PriceType::InAppPurchase), 1, 1, static_cast<int>(type)};
    product.m_PriceTiers[0].m_AndroidProductId = name;
    product.m_PriceTiers[0].EditorPriceUSD = 4.99f;
    return product;
}

} // namespace Corvane
