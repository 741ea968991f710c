#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/TrapBase.h"
#include "battle/field/FieldDescription.h"

namespace Corvane {

/// Sends whoever steps on it back to where the enemies come from, for a time.
class TrapTeleport final : public TrapBase {
    DESCRIBED(TrapTeleport, TrapBase)
    FIELD(float, m_TeleportToZ) = 42; // world units
    FIELD(std::vector<EnemyBestiaryClass>, m_AffectsEnemyClasses); // the others are only hurt

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        TrapBase::Spawn(spawnIndex, place, owner);
        m_HitEnemies.clear();
    }

    void OnUpdateInternal(float time) override
    {
        if (RunDown(time))
            return Kill();
        const Enemies arrived = TakeArrived(FindInVolume(), m_HitEnemies);
        if (arrived.empty())
            return;
        Hit(arrived, UnitSetting().AttackActionId);
        PlayAttackEffects(UnitSetting().AttackActionId);
        for (EnemyBase* enemy : arrived)
            SendBack(*enemy);
    }

    void SendBack(EnemyBase& enemy)
    {
        if (std::ranges::find(m_AffectsEnemyClasses, enemy.EnemySetting().BestiaryClass)
                == m_AffectsEnemyClasses.end()
            || enemy.IsDeadOrInCache())
            return;
        const eng::Vec3 place(enemy.GetPosition().x, 0, m_TeleportToZ);
        enemy.MoveAgent(place);
        CountHeld(enemy);
        const ProjectileAttackActionSetting& attack
            = AttackActionAgent().GetActionItem(UnitSetting().AttackActionId)->Setting;
        Effects().Spawn(attack.HitEnemy, place, enemy.object().rotation());
    }

    std::vector<int> m_HitEnemies; // spawn indices of those who stood there a frame ago
};

} // namespace Corvane
