#pragma once

#include "abilities/AbilityIds.h"
#include "battle/BattleIds.h"
#include "cards/CardIds.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// What cards set off on the battlefield.
class ICardEffects : public virtual Locatable {
public:
    /// A weapon, a hero, or as many traps as that figure of theirs tells.
    virtual eng::Task<> SpawnUnit(UnitSettingId unit, AttributeSettingId trapCount) = 0;
    virtual eng::Task<> LoadAttack(AttackActionSettingId attack) = 0; // its shots and effects
    virtual eng::Task<> HitWall(AttackActionSettingId attack) = 0; // once; some attacks heal
    virtual bool IsOnField(const UnitSettingId& unit) const = 0; // it fights in this run
    /// That unit, attack or group has other bonuses now.
    virtual void BonusesChanged(const eng::Guid& target) = 0;
};

} // namespace Corvane
