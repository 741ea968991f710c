#pragma once

#include "cards/EquipmentSetting.h"
#include "core/Locatable.h"

namespace Corvane {

/// Which piece of gear to show, and which gem is chosen for it (-1: none).
struct CharacterGemItemEquipScreenData final : Locatable {
    EquipmentSlotType Slot = EquipmentSlotType::Head;
    int SelectedGem = -1;
};

} // namespace Corvane
