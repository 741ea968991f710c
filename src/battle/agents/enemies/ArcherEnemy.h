#pragma once

#include "battle/agents/enemies/ShootingEnemy.h"
#include "engine/render/ModelRenderer.h"

namespace Corvane {

/// Shoots arrows. Archers that come later stop behind those who stand already.
class ArcherEnemy : public ShootingEnemy {
    DESCRIBED(ArcherEnemy, ShootingEnemy)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Model); // whose joint "hold" is the arrow in its hand
    FIELD(float, m_WhenHideArrow) = 0.2f; // seconds from the draw to the shot
    FIELD(float, m_StoppingDistance) = 1.5f; // for each archer before it
    FIELD(eng::Vec2, m_CooldownOffsetRange) { 0, 0.25f }; // seconds

public:
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;
    void Attack() override;
    void OnDead() override;

protected:
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnUpdateInternal(float time) override;
    void OnReachedAttackDistance() override { m_LookingForAnotherArcher = false; }
    virtual bool CanStack(const EnemyBase& other) const;

private:
    void LookForAnotherArcher();
    void ShowArrow(bool isShown);

    bool m_LookingForAnotherArcher = false;
    float m_ShotTimer = 0; // seconds until the drawn arrow flies; 0: none
};

} // namespace Corvane
