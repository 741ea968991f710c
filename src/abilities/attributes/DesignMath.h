#pragma once

#include "engine/types/Described.h"

namespace Corvane {

enum class MathEquationType { None = 0, MultiplyByLevel = 1, AttackItem = 4 };
const eng::EnumerationNames& enumerationNames(MathEquationType*);

struct DesignMath {
    /// What an authored value is worth at a level. `AttackItem` without a value of its own rises by 2 a level
    /// up to level 10, by 3 up to 20, and so on.
    static double GetBasePower(int level, double itemData, MathEquationType equationType);
};

} // namespace Corvane
