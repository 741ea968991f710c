#pragma once

#include "abilities/attributes/AttributeSettings.h"

namespace Corvane {

class AttributeAgent;

/// One change of one resource, as it was computed: what didn't fit into the resource is still in it.
struct ResourceDamage {
    const ResourceAttributeSettings* Attribute = nullptr; // none for changes that no attack made
    eng::Guid Action; // the settings of that attack
    ResourceGroupId TargetResource;
    int OwnerLevel = 1;
    bool IsCritical = false;
    AttributeAgent* Owner = nullptr; // valid during the call that tells of the damage
    double FinalDamage = 0; // negative takes away, positive gives
    int64_t Change = 0; // of the resource: a hit can be more than what was left
    double BaseAttackDamage = 0; // with level, dispersion and critical factor, before bonuses
    double BaseDamageWithAllBonuses = 0; // before the target's defence
    int DamageMultiplier = 0; // -1 for attacks, 1 for gains

    int64_t GetFinalDamage() const { return eng::nearest(FinalDamage); }
};

} // namespace Corvane
