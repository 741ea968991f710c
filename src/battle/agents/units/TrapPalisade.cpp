/*
 * Each cooldown looks into the volume: a big enemy or a boss ends the barricade at once, else
 * those whom Hold returns are hit.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/BlockingTrap.h"

namespace Corvane {

/// A barricade. It hurts each one who walks into it; big ones just trample it.
class TrapPalisade final : public BlockingTrap {
    DESCRIBED(TrapPalisade, BlockingTrap)

    bool OnCooldown(float) override
    {
        constexpr size_t AtOnce = 8;
        const Enemies inside = FindInVolume(AtOnce);
        // Asked before Hold and Hit, so as it falls this attack hurts nobody, the small ones
        // beside the big one included.
        if (std::ranges::any_of(inside, IsBig)) {
            Kill();
            return false;
        }
        const Enemies arrived = Hold(inside);
        Hit(arrived, UnitSetting().AttackActionId);
        if (!arrived.empty())
            PlayAttackEffects(UnitSetting().AttackActionId);
        return true;
    }

    static bool IsBig(const EnemyBase* enemy)
    {
        const EnemyClass kind = enemy->EnemySetting().Class;
        return kind == EnemyClass::Big || kind == EnemyClass::Boss;
    }

    void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint) override
    {
        // Before the damage: if that kills it, the destroy animation comes last and isn't
        // replaced.
        ShowAttack(); // it shakes
        BlockingTrap::TakeDamage(attack, hitPoint);
    }
};

} // namespace Corvane
