#pragma once

#include "core/Locatable.h"
#include "engine/data/Guid.h"

namespace Corvane {

class EnemyBase;
class UnitBase;

/// Hears what happens on the field: the run's statistics, its choice of cards.
class IBattleListener : public virtual Locatable {
public:
    /// What an enemy lost (negative) or got, and by whose settings: a unit's or the wall's, and those of its
    /// attack, if it was one. The hit may have been stronger.
    virtual void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit)
    {
        static_cast<void>(owner), static_cast<void>(action);
        static_cast<void>(change), static_cast<void>(hit);
    }
    /// Pushed, frozen, held ... once for each hit that did it: by whose settings, and those of the buff. Of
    /// traps that hold enemies themselves it's twice the same.
    virtual void EnemyHindered(const eng::Guid& owner, const eng::Guid& cause)
    {
        static_cast<void>(owner), static_cast<void>(cause);
    }
    virtual void EnemySpawned(EnemyBase& enemy) { static_cast<void>(enemy); }
    virtual void EnemyDied(EnemyBase& enemy) { static_cast<void>(enemy); }
    virtual void UnitSpawned(UnitBase& unit) { static_cast<void>(unit); }
    /// By the player. When nobody is there, it counts as at somebody.
    virtual void ShotAimed(bool atSomebody) { static_cast<void>(atSomebody); }
    virtual void ShotByCrew() { } // of the same weapon, while the player doesn't aim
    virtual void UnitBonusChanged(UnitBase& unit, int bonus)
    {
        static_cast<void>(unit), static_cast<void>(bonus);
    }
};

/// Shows the health of the boss that fights now.
class IAgentLifeWidget {
public:
    enum class Hide { Animated, AtOnce };
    virtual void HideBar(Hide how) = 0;
    virtual void ShowHealth(EnemyBase& enemy) = 0;

protected:
    ~IAgentLifeWidget() = default;
};

} // namespace Corvane
