#pragma once

#include "battle/agents/attacks/TargetCastService.h"
#include "battle/agents/units/HeroBase.h"

namespace Corvane {

class ProjectileFocusedLaser;

/// Holds a beam on one enemy after the other. The longer it stays on the same one, the more it hurts.
class FocusedLaserHero final : public HeroBase {
    DESCRIBED(FocusedLaserHero, HeroBase)
    FIELD(AttributeSettingId, m_DamageRampPersistenceAttributeId); // above 0: it keeps what it has gained
    FIELD(float, m_MaxDamageRampMultiplier) = 2;

    void Initialize(const UnitInventoryItem& card, IContext& context) override;
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override;
    void ResetUnit() override;
    void OnUpdateInternal(float time) override;
    bool OnCooldown(float timeAfterFromCooldown) override;

    EnemyBase* FindTarget(float reach);
    void Strike(); // its target, or one that it finds now
    void HoldBeamOnTarget();
    void EndAttack();
    void Forget();

    TargetCastService* m_TargetCastService = nullptr;
    eng::Handle<ProjectileFocusedLaser> m_Projectile; // of the present attack; none between them
    float m_HitIntervalTimer = 0;
    int m_HitCounter = 0;
    float m_DamageRampPerHit = 0;
    bool m_PreserveDamageRampOnTargetSwitch = false;
    int m_DamageRampHitCount = 0;
    int m_DamageRampTargetSpawnIndex = 0;
};

} // namespace Corvane
