#pragma once

#include "battle/agents/enemies/EnemyBase.h"
#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"

namespace Corvane {

class BeamEmitter;

/// One of those who walk around an orb and feed it through a beam. Only they can be hurt.
class OrbChannelerEnemy final : public EnemyBase {
    DESCRIBED(OrbChannelerEnemy, EnemyBase)
    FIELD(eng::Handle<eng::Object>, m_BeamRoot); // where its beam begins
    FIELD(eng::Vec2, m_AttackAnimDelayRange) { 0, 0.25f }; // seconds, so that they don't move as one

public:
    /// Right after it has come: the orb that it feeds, and how far from the wall its place in the ring is.
    void SetData(eng::Object& orb, float distanceToAttack);
    /// The orb fires after the first time and is back after the second; both in seconds from now.
    void StartAttack(float hideBeamDelay, float attackEndDelay);

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override;
    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override;
    void OnDead() override;

private:
    struct AttackInfo { // seconds since the orb asked for it
        float AttackAnimDelay, HideBeamDelay, AttackEndDelay;
        float Time = 0;
        bool HasStruck = false;
    };
    eng::Task<> LoadBeam(eng::AssetAddress address);
    void CreateEnemyStates(EnemyStateMachine& states) override;
    void OnMove(float time) override;
    void OnUpdateInternal(float time) override;
    void AdvanceAttack(float time);
    void UpdateBeam();

    eng::Asset<BeamEmitter> m_BeamTemplate;
    BeamEmitter* m_BeamEmitter = nullptr; // on its own body, in all its lives; none until it is loaded
    eng::Handle<eng::Object> m_Orb; // none once it is gone
    std::optional<AttackInfo> m_AttackRequest;
};

} // namespace Corvane
