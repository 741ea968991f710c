#pragma once

#include "engine/data/DateTime.h"
#include "settings/SettingObject.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// What a raid of the stages with that energy cost is sold as. VIP passes have products of their own; without
/// one the next lower pass's counts.
struct RaidCostShopProductPair {
    DESCRIBED(RaidCostShopProductPair)
    FIELD(int, m_Cost) = 0;
    FIELD(ShopProductSettingsId, m_NormalBehavior);
    FIELD(ShopProductSettingsId, m_SilverBehavior);
    FIELD(ShopProductSettingsId, m_GoldBehavior);
    FIELD(ShopProductSettingsId, m_BothBehavior);

    const ShopProductSettingsId& GetShopProduct(bool hasSilver, bool hasGold) const
    {
        return hasSilver && hasGold && !m_BothBehavior.IsEmpty() ? m_BothBehavior
            : hasGold && !m_GoldBehavior.IsEmpty()               ? m_GoldBehavior
            : hasSilver && !m_SilverBehavior.IsEmpty()           ? m_SilverBehavior
                                                                 : m_NormalBehavior;
    }
};

/// Raids: the loot of a stage without its battle.
class RaidSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(RaidSetting, SettingObject)
public:
    FIELD(eng::TimeSpan, m_RaidResetTime) { eng::TimeSpan::TicksPerDay }; // then the prices begin anew
    FIELD(std::vector<RaidCostShopProductPair>, m_CostShopProductPairs);

    /// None, with an error in the log, when nothing is sold. Without a pair for that cost the first one
    /// counts.
    ShopProductSettingsId GetRaidShopProduct(int cost, bool hasSilver, bool hasGold) const;
    std::vector<ShopProductSettingsId> GetAllShopProducts() const;
};

} // namespace Corvane
