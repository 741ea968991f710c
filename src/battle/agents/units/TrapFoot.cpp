#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// A snare: it snaps shut on one enemy, and is gone.
class TrapFoot final : public TrapBase {
    DESCRIBED(TrapFoot, TrapBase)

    bool OnCooldown(float) override
    {
        const Enemies inside = FindInVolume();
        if (inside.empty())
            return true;
        Hit(inside.first(1), UnitSetting().AttackActionId);
        CountHeld(*inside.front());
        PlayAttackEffects(UnitSetting().AttackActionId);
        Kill();
        return true;
    }
};

} // namespace Corvane
