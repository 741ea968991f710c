#pragma once

#include "abilities/attributes/AttackAttributeSetting.h"
#include "battle/BattleFixture.h"
#include "battle/BattleMessages.h"

namespace Corvane {

/// Kinds of enemies with the classes that the game has for them, on the fixture's field: their wall begins at
/// z 0, and they strike from z 1.
struct EnemyKinds : BattleFixture {
    EnemyKinds();
    ~EnemyKinds() override;

    /// Beside what `AddEnemy` says. `fields` are those of its component, `inside` is what stands below it.
    BaseEnemySetting& AddKind(const char* enemyClass, double health = 30, const std::string& fields = {},
        const std::string& inside = {});
    void UseClass(BaseEnemySetting& enemy, const char* enemyClass, const std::string& fields = {},
        const std::string& inside = {});
    void GiveShield(BaseEnemySetting& enemy, double shield); // spent before its health
    /// A shot with this class, from the attack point at (0, 1, 0) of the enemy.
    ProjectileAttackActionSetting& AddShot(const char* name, const char* shotClass, double damage = 10);
    void Hurt(EnemyBase& enemy, double damage); // past all defence
    void Freeze(EnemyBase& enemy); // for good
    static void Strike(EnemyBase& attacker, EnemyBase& victim); // with its common attack

    static inline int Kills = 0; // that count
    static inline int LastKiller = 0; // the attack that the last one counts for; 0: none

    SetupAttributeSettings& Hits = Game.Add<SetupAttributeSettings>("Hits");
    SetupAttributeSettings& HitInterval = Game.Add<SetupAttributeSettings>("Hit Interval");
    SetupAttributeSettings& Delay = Game.Add<SetupAttributeSettings>("Delay");
    GiveAttributeSettings& Mend = Game.Add<GiveAttributeSettings>("Mend"); // a share of the health
};

} // namespace Corvane
