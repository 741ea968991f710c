#include "castle/raid/RaidSetting.h"

#include "engine/base/Log.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<RaidSetting> Needed{"m_CostShopProductPairs"};

} // namespace

ShopProductSettingsId RaidSetting::GetRaidShopProduct(int cost, bool hasSilver, bool hasGold) const
{
    if (m_CostShopProductPairs.empty()) {
        eng::logError("No shop products configured for raid!");
        return {};
    }
    auto pair = std::ranges::find(m_CostShopProductPairs, cost, &RaidCostShopProductPair::m_Cost);
    if (pair == m_CostShopProductPairs.end()) {
        eng::logError("No shop product configured for raid cost: " + std::to_string(cost));
        pair = m_CostShopProductPairs.begin();
    }
    return pair->GetShopProduct(hasSilver, hasGold);
}

std::vector<ShopProductSettingsId> RaidSetting::GetAllShopProducts() const
{
    std::vector<ShopProductSettingsId> all;
    for (const RaidCostShopProductPair& pair : m_CostShopProductPairs)
        for (const ShopProductSettingsId& product :
            {pair.m_NormalBehavior, pair.m_SilverBehavior, pair.m_GoldBehavior, pair.m_BothBehavior})
            if (!product.IsEmpty())
                all.push_back(product);
    return all;
}

} // namespace Corvane
