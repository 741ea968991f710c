#pragma once

#include "device/DeviceIds.h"
#include "engine/data/DateTime.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryIds.h"

namespace Corvane {

/// The kinds of items that code asks for by name.
class ItemSettingsCollection final : public SettingsContainer {
    DESCRIBED(ItemSettingsCollection, SettingsContainer)
public:
    FIELD(ItemSettingsID, CoinID);
    FIELD(ItemSettingsID, ExperienceID);
    FIELD(ItemSettingsID, EnergyID);
    FIELD(ItemSettingsID, HeadScrollID);
    FIELD(ItemSettingsID, ChestScrollID);
    FIELD(ItemSettingsID, BootsScrollID);
    FIELD(ItemSettingsID, NeckScrollID);
    FIELD(ItemSettingsID, GlovesScrollID);
    FIELD(ItemSettingsID, RingScrollID);
    FIELD(ItemSettingsID, ArenaTicketID);
    FIELD(eng::TimeSpan, EnergyRegenerationTime); // for one unit
    FIELD(NotificationSettingId, EnergyFullNotification); // on the device; may be none
    FIELD(std::vector<ItemSettingsID>, m_TrackedItems); // whose earning and spending analytics hears of
    FIELD(std::vector<ItemSettingsID>, m_TrackedBalancesItems);
};

} // namespace Corvane
