/*
 * Turns an authored value into its worth at a level by the chosen equation, and refuses an
 * equation it doesn't know with an error.
 */
#include "abilities/attributes/DesignMath.h"

#include <cmath>

namespace Corvane {

const eng::EnumerationNames& enumerationNames(MathEquationType*)
{
    static const eng::EnumerationNames names{{{"None", 0}, {"MultiplyByLevel", 1}, {"AttackItem", 4}}};
    return names;
}

double DesignMath::GetBasePower(int level, double itemData, MathEquationType equationType)
{
    switch (equationType) {
    case MathEquationType::None:
        return itemData;
    case MathEquationType::MultiplyByLevel:
        return level * itemData;
    case MathEquationType::AttackItem: {
        // Anything this close to 0 counts as not authored.
        if (std::abs(itemData) > 1e-6)
            return itemData;
        const double tens = level / 10; // a damaged level would be too much for whole numbers
        // At level 25 there are 2 full tens: 20 + 30 + 5 * 4 = 70.
        return 5 * tens * tens + 15 * tens + level % 10 * (tens + 2);
    }
    }
    throw eng::Error(
        eng::ErrorKind::Argument, "equationType " + std::to_string(static_cast<int>(equationType)));
}

} // namespace Corvane
