#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// How far a run through a dungeon has led, for the screen after it.
struct DungeonFinishData final : Locatable {
    int Floor = 0; // the last one, from 1
    bool IsRecord = false; // the player had never won it before
};

} // namespace Corvane
