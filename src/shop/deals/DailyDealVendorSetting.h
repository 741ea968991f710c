#pragma once

#include "framework/ITimeCondition.h"
#include "settings/SettingObject.h"
#include "shop/deals/DealProduct.h"

namespace Corvane {

/// A week of deals: one is picked from those of the day.
struct DailyDealRotation {
    DESCRIBED(DailyDealRotation)
    FIELD(std::vector<DealProduct>, Monday);
    FIELD(std::vector<DealProduct>, Tuesday);
    FIELD(std::vector<DealProduct>, Wednesday);
    FIELD(std::vector<DealProduct>, Thursday);
    FIELD(std::vector<DealProduct>, Friday);
    FIELD(std::vector<DealProduct>, Saturday);
    FIELD(std::vector<DealProduct>, Sunday);

    const std::vector<DealProduct>& GetItem(eng::Weekday day) const;
};

/// One of the places on a vendor's counter. Its weeks follow each other, and begin anew after the last.
struct DailyDealTier {
    DESCRIBED(DailyDealTier)
    FIELD(std::vector<DailyDealRotation>, Rotation);
};

/// Somebody who sells other products every day.
class DailyDealVendorSetting final : public SettingObject {
    DESCRIBED(DailyDealVendorSetting, SettingObject)
public:
    FIELD(eng::DateTime, m_FirstEventDate); // local time: the weeks are counted from here
    FIELD(std::unique_ptr<Condition>, AutoResetCondition); // its end brings new products
    FIELD(ShopProductSettingsId, RerollShopProduct); // who buys it gets next week's products today
    FIELD(std::vector<Corvane::DailyDealTier>, DailyDealTier);

    const ITimeCondition* GetResetTime() const
    {
        return dynamic_cast<const ITimeCondition*>(AutoResetCondition.get());
    }
};

using DailyDealVendorSettingId = SettingsID<DailyDealVendorSetting>;

} // namespace Corvane
