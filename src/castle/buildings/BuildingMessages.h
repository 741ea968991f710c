#pragma once

#include "castle/buildings/BuildingIds.h"
#include "core/Messages.h"

namespace Corvane::BuildingMessages {

inline const MessageChannel<const ResourcesVendorSettingId&> IDLE_REWARD_CLAIMED(
    "IDLE_REWARD_CLAIMED", 49); // a piece
inline const MessageChannel<const ResourcesVendorSettingId&> BUILDING_BUILT("BUILDING_BUILT", 50); // paid
inline const MessageChannel<const ResourcesVendorSettingId&> BUILDING_UPGRADED("BUILDING_UPGRADED", 51);

} // namespace Corvane::BuildingMessages
