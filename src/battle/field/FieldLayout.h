#pragma once

#include "engine/types/Described.h"

namespace Corvane {

/// The layouts of the field.
ENUMERATION(FieldType, Basic, Dungeon, Arena, EmpireEvent)

} // namespace Corvane
