#pragma once

#include "framework/Condition.h"
#include "framework/ITimeCondition.h"
#include "settings/ICheckedSettings.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

struct DailyDealShopProduct {
    DESCRIBED(DailyDealShopProduct)
    FIELD(ShopProductSettingsId, ShopProduct);
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // none: it always takes part
    FIELD(float, Weight) = 1; // its chance among the others of the day
};

/// A week of deals: one is picked from those of the day.
struct DailyDealRotation {
    DESCRIBED(DailyDealRotation)
    FIELD(std::vector<DailyDealShopProduct>, Monday);
    FIELD(std::vector<DailyDealShopProduct>, Tuesday);
    FIELD(std::vector<DailyDealShopProduct>, Wednesday);
    FIELD(std::vector<DailyDealShopProduct>, Thursday);
    FIELD(std::vector<DailyDealShopProduct>, Friday);
    FIELD(std::vector<DailyDealShopProduct>, Saturday);
    FIELD(std::vector<DailyDealShopProduct>, Sunday);

    const std::vector<DailyDealShopProduct>& GetItem(eng::Weekday day) const;
};

/// One of the places on a vendor's counter. Its weeks follow each other, and begin anew after the last.
struct DailyDealTier {
    DESCRIBED(DailyDealTier)
    FIELD(std::vector<DailyDealRotation>, Rotation);
};

/// Somebody who sells other products every day.
class DailyDealVendorSetting final : public SettingObject, public ICheckedSettings {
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
    std::vector<std::string> GetMistakes() const override;
};

using DailyDealVendorSettingId = SettingsID<DailyDealVendorSetting>;

} // namespace Corvane
