#pragma once

namespace Corvane {

class EnemyBase;

/// What an enemy can do beside the doings of its kind: a component on its object.
class IEnemyAbility {
public:
    virtual void OnEnemyNewInstance(EnemyBase& enemy) = 0; // once; it serves all lives of the enemy
    virtual void OnUpdate(float time) = 0; // which runs as fast as the enemy moves

protected:
    ~IEnemyAbility() = default;
};

} // namespace Corvane
