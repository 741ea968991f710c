#pragma once

#include "battle/agents/enemies/EnemyBase.h"

namespace Corvane {

class ProjectileManager;

/// An enemy that fights the wall from afar.
class ShootingEnemy : public EnemyBase {
    DESCRIBED(ShootingEnemy, EnemyBase)
public:
    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override;

protected:
    /// From its attack point to the wall, or to the decoy that stands there. At the height where shots fly.
    void Shoot();
    /// Enemies around it, with itself; one with several colliders comes several times.
    std::span<eng::Collider* const> FindEnemies(float radius);
    float ItemPower(const AttackActionSettingId& action, const AttributeSettingId& figure);

private:
    ProjectileManager* m_ProjectileManager = nullptr;
    std::array<eng::Collider*, 64> m_Found{};
};

} // namespace Corvane
