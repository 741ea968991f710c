/*
 * Every cooldown searches the volume and hits only enemies whose spawn index isn't in m_HitEnemies
 * yet.
 */
#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// Spikes that hurt each enemy once.
class TrapCaltrops final : public TrapBase {
    DESCRIBED(TrapCaltrops, TrapBase)

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        TrapBase::Spawn(spawnIndex, place, owner);
        // The unit is used again: indices from its last life could spare enemies of this one.
        m_HitEnemies.clear();
    }

    bool OnCooldown(float) override
    {
        constexpr size_t AtOnce = 8;
        const AttackActionSettingId& action = UnitSetting().AttackActionId;
        // Eight colliders are looked at before the known are dropped, so fewer may be hit.
        const Enemies arrived = TakeNew(FindInVolume(AtOnce), m_HitEnemies);
        Hit(arrived, action);
        if (!arrived.empty())
            PlayAttackEffects(action);
        return true;
    }

    std::vector<int> m_HitEnemies; // their spawn indices
};

} // namespace Corvane
