#pragma once

#include "battle/agents/projectiles/ProjectileLine.h"
#include "battle/agents/projectiles/PulseClock.h"

namespace Corvane {

class EnemyBase;
struct Buff;

/// A bolt to where its target stood. It strikes the whole way in pulses.
class ProjectileFocusedLightning : public ProjectileLine {
    DESCRIBED(ProjectileFocusedLightning, ProjectileLine)
public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;

protected:
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;

private:
    PulseClock m_Pulses;
};

/// A small bolt that leaps from an enemy to the nearest other one, and strikes only that.
class ProjectileLightningBranch final : public ProjectileLine {
    DESCRIBED(ProjectileLightningBranch, ProjectileLine)
    FIELD(float, m_SearchRadius) = 3;

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;
    void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time) override;
    EnemyBase* FindTarget() const;

    eng::Handle<EnemyBase> m_Target; // ends with its life
};

/// The lightning of the kite hero. Attributes of who shoots it switch its extras on.
class ProjectileVuruduvLightning final : public ProjectileFocusedLightning {
    DESCRIBED(ProjectileVuruduvLightning, ProjectileFocusedLightning)
    FIELD(AttributeSettingId, m_BranchEnableAttribute); // hits may leap on
    FIELD(AttributeSettingId, m_FirstStunEnableAttribute); // the first one hit is stunned for sure
    FIELD(AttributeSettingId, m_KillBurstEnableAttribute); // kills may set off what the attack says
    FIELD(BuffSettingId, m_StunBuff); // among the buffs of the attack
    FIELD(float, m_BranchChance) = 0.25f; // for each hit
    FIELD(float, m_KillBurstChance) = 0.25f; // for each kill
    FIELD(int, m_MaximumBranchesPerBolt) = 4;

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override;
    bool HitEnemy(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 hitDirection,
        std::optional<float> damageMultiplier) override;
    void OnEnemyKilled(const SubAttackInfo& info) override;
    Buff* FindStun() const;

    bool m_BranchEnabled = false, m_KillBurstEnabled = false, m_FirstStunAvailable = false;
    int m_BranchesCreated = 0;
};

} // namespace Corvane
