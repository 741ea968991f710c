#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/TrapBase.h"

namespace Corvane {

/// Stands in the way until the enemies have torn it down. It hurts each one who walks into it; big ones just
/// trample it.
class TrapPalisade final : public TrapBase {
    DESCRIBED(TrapPalisade, TrapBase)
    FIELD(float, m_EnemyMoveZOnSpawn) = 0; // where enemies go on whom it is put; 0: they stay

    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override
    {
        TrapBase::Spawn(spawnIndex, place, owner);
        m_HitEnemies.clear();
        if (m_EnemyMoveZOnSpawn == 0)
            return;
        for (EnemyBase* enemy : FindInVolume(AtOnce)) {
            enemy->MoveAgent(GetPosition() + eng::Vec3(0, 0, m_EnemyMoveZOnSpawn));
            m_HitEnemies.push_back(enemy->GetSpawnIndex());
        }
    }

    void DeSpawn() override
    {
        for (const eng::Handle<EnemyBase>& enemy : std::exchange(m_RegisteredEnemies, {}))
            if (enemy)
                enemy->ClearTrapToAttack(*this);
        TrapBase::DeSpawn();
    }

    bool OnCooldown(float) override
    {
        const Enemies inside = FindInVolume(AtOnce);
        if (std::ranges::any_of(inside, IsBig)) {
            Kill();
            return false;
        }
        std::erase_if(m_RegisteredEnemies, [&](const eng::Handle<EnemyBase>& enemy) {
            const bool isHere = enemy && std::ranges::find(inside, enemy.get()) != inside.end();
            if (enemy && !isHere)
                enemy->ClearTrapToAttack(*this);
            return !isHere;
        });
        std::vector<int>& before = m_HitEnemies;
        std::erase_if(before, [&](int spawnIndex) {
            return std::ranges::find(inside, spawnIndex, &EnemyBase::GetSpawnIndex) == inside.end();
        });
        const Enemies arrived = TakeNew(inside, before);
        Hit(arrived, UnitSetting().AttackActionId);
        for (EnemyBase* enemy : arrived) {
            enemy->BeginAttackTrap(*this);
            m_RegisteredEnemies.emplace_back(enemy);
        }
        if (!arrived.empty())
            PlayAttackSound(UnitSetting().AttackActionId);
        return true;
    }

    static bool IsBig(const EnemyBase* enemy)
    {
        const EnemyClass kind = enemy->EnemySetting().Class;
        return kind == EnemyClass::Big || kind == EnemyClass::Boss;
    }

    void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint) override
    {
        ShowAttack(); // it shakes
        TrapBase::TakeDamage(attack, hitPoint);
    }

    /// Cards that make it stronger do so at once, and mend nothing.
    void UpdateAttributes() override
    {
        TrapBase::UpdateAttributes();
        const int64_t missing = GetMaxHealth() - GetCurrentHealth();
        AttributeAgent& attributes = AttackActionAgent().GetAttributeAgent();
        attributes.Reset();
        attributes.SetResourceValue(
            Common().HealthResourceGroupId, std::max<int64_t>(GetMaxHealth() - missing, 0));
    }

    static constexpr size_t AtOnce = 8;
    std::vector<int> m_HitEnemies; // spawn indices of those who were there at the last look
    std::vector<eng::Handle<EnemyBase>> m_RegisteredEnemies; // those who attack it
};

} // namespace Corvane
