#pragma once

#include "abilities/AbilityIds.h"
#include "engine/types/Described.h"

namespace Corvane {

/// Which attributes of an attack give its figures. A figure without an attribute is 0.
struct AttackActionSetupAttributes {
    DESCRIBED(AttackActionSetupAttributes)
    FIELD(AttributeSettingId, ProjectilesCountAttributeId);
    FIELD(AttributeSettingId, ProjectileSpeedAttributeId);
    FIELD(AttributeSettingId, PenetrationAttributeId);
    FIELD(AttributeSettingId, BounceAttributeId);
    FIELD(AttributeSettingId, ProjectileSizeAttributeId);
    FIELD(AttributeSettingId, HitCountAttributeId);
    FIELD(AttributeSettingId, HitIntervalAttributeId);
    FIELD(AttributeSettingId, DamageRampAttributeId); // of held beams: by how much each hit grows, as a share
    FIELD(AttributeSettingId, ProjectileFireAgainAttributeId);
    FIELD(AttributeSettingId, ProjectileFireAgainIntervalAttributeId);
    FIELD(AttributeSettingId, AttackRadiusMaxAttributeId);
    FIELD(AttributeSettingId, AttackRadiusMinAttributeId);
    FIELD(AttributeSettingId, ProjectileTargetChainAttributeId);
    FIELD(AttributeSettingId, MaxRadiusIncreaseAttributeId);
    FIELD(AttributeSettingId, DealBackDamageChanceAttributeId);
    FIELD(AttributeSettingId, DealBackDamageMultiplierAttributeId);
    FIELD(AttributeSettingId, AttackDelayAttributeId);
};

} // namespace Corvane
