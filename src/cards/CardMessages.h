#pragma once

#include "cards/EquipmentSetting.h"
#include "core/Messages.h"
#include "inventory/InventoryIds.h"

/// What others hear of the player's cards and gear.
namespace Corvane::CardMessages {

inline const MessageChannel<const ItemSettingsID&> UNIT_UPGRADE("UNIT_UPGRADE", 27);
inline const MessageChannel<const ItemSettingsID&> UNIT_UNLOCK("UNIT_UNLOCK", 26);
inline const MessageChannel<> WEAPON_CHOSEN("WEAPON_CHOSEN", 1);
// With its new level.
inline const MessageChannel<const ItemSettingsID&, int> UNIT_CHARACTER_GEAR("UNIT_CHARACTER_GEAR", 28);
inline const MessageChannel<const ItemSettingsID&> GEM_EQUIP("GEM_EQUIP", 29);
inline const MessageChannel<> GEAR_SET("GEAR_SET", 2); // another one is worn
// The new gem's.
inline const MessageChannel<const RaritySettingId&, EquipmentSlotType> COMBINE_GEM("COMBINE_GEM", 30);
inline const MessageChannel<> JEWELER_GEM_COMBINED("JEWELER_GEM_COMBINED", 31); // or lost
inline const MessageChannel<> VISIT_JEWELER("VISIT_JEWELER", 42); // its page is shown
inline const MessageChannel<int64_t> CHARACTER_POWER("CHARACTER_POWER", 39); // the new one

} // namespace Corvane::CardMessages
