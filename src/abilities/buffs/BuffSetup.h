#pragma once

#include "abilities/attributes/ItemAttribute.h"

namespace Corvane {

/// How one attack applies one kind of buff. All figures grow with the attacker's attributes.
struct BuffSetup {
    DESCRIBED(BuffSetup)
    FIELD(BuffSettingId, BuffId);
    FIELD(ItemAttribute, ApplyChance); // 0 to 1, for each hit
    FIELD(ItemAttribute, HitCount); // ticks until it ends
    FIELD(ItemAttribute, HitInterval); // seconds between them
    FIELD(bool, HasAction) = false;
    FIELD(ItemAttribute, ActionAttr); // how strong: a share of the speed, a distance
    FIELD(std::vector<GenerateItemAttribute>, AttackAttr); // each tick hits with these; none: it doesn't hurt
};

} // namespace Corvane
