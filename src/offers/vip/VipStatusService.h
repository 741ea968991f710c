#pragma once

#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardInfo.h"
#include "shop/ShopIds.h"

namespace Corvane {

class VipStatusSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(VipStatusSettings, SettingObject)
public:
    FIELD(ShopProductSettingsId, ShopProductId); // its goods are what each day brings
};

/// A letter from the treasury: bought once, it brings something on each of many days.
class VipStatusService final : public IStarteableWithContext, public UsesContext {
public:
    void OnStart(IContext& context) override;

    bool IsPlayerVip() const;
    eng::DateTime GetEnd() const; // of its last day; in the past for who hasn't it
    bool CanConsumeVipRewardToday() const;
    RewardInfo ClaimTodaysReward(); // an empty one: it's taken, or there is none

private:
    void OnDelivered(const ShopProductSettingsId& product);
    eng::DateTime Today() const;
};

} // namespace Corvane
