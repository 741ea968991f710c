#pragma once

#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/units/HeroBase.h"

namespace Corvane {

/// Stands on the wall and shoots whatever its attack says.
class Hero : public HeroBase, public IAttackUnit {
    DESCRIBED(Hero, HeroBase)
    bool OnCooldown(float timeAfterFromCooldown) override;
    void AttackOnTarget(const EnemyBase* target) override;
    eng::Quat GetRotation() const override { return object().rotation(); }
};

// Kinds that fight alike: their templates and attacks make the difference.
class Archer final : public Hero {
    DESCRIBED(Archer, Hero)
};
class BeamHero final : public Hero {
    DESCRIBED(BeamHero, Hero)
};
class LightPriestHero final : public Hero {
    DESCRIBED(LightPriestHero, Hero)
};
class LogHero final : public Hero {
    DESCRIBED(LogHero, Hero)
};

} // namespace Corvane
