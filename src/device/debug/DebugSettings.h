#pragma once

#include "device/DeviceIds.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// What the developers' tools grant and test.
class DebugSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(DebugSettings, SettingObject)
public:
    FIELD(ItemSettingsID, CoinCurrencyId);
    FIELD(ItemSettingsID, GemCurrencyId);
    FIELD(NotificationSettingId, FoodNotificationId);
    FIELD(NotificationSettingId, TavernNotificationId);
    FIELD(NotificationSettingId, RaidNotificationId);
    FIELD(ItemSettingsID, BarIronCurrencyID);
    FIELD(ItemSettingsID, BarGoldCurrencyID);
    FIELD(ItemSettingsID, StoneCurrencyID);
    FIELD(ItemSettingsID, SilverRuneCurrencyID);
    FIELD(ItemSettingsID, GoldRuneCurrencyID);
    FIELD(ItemSettingsID, ArenaCustomizationCurrencyID);
    FIELD(ItemSettingsID, EmpireCustomizationCurrencyID);
    FIELD(ItemSettingsID, DungeonCustomizationCurrencyID);
};

} // namespace Corvane
