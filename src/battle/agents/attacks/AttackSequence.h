#pragma once

#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ProjectileVolley.h"
#include "battle/agents/attacks/TargetCastService.h"

#include <memory>

namespace Corvane {

class AttackActionService;

/// The attacks of one combatant: it finds a target and keeps it, casts the shots, leaps to more targets,
/// shoots again when it is time, and sets off the attacks that follow from this one.
class AttackSequence {
public:
    AttackSequence(GameAttackActionAgent& agent, IContext& context);

    /// False only when a target was searched, and there is none. `unit` must live as long as this.
    bool Attack(const AttackActionSettingId& action, const AttackData& data, IAttackUnit& unit);
    void SetOff(AttackMoment moment, const AttackActionInfo& attack, const SubAttackInfo& info);

    /// Whom the next attack goes for, so that the combatant can turn to him before. None without an enemy in
    /// reach.
    EnemyBase* ChooseTarget(const AttackActionSettingId& action, eng::Vec3 targetingPosition);
    /// The present target while it is valid, else a new one.
    EnemyBase* FindTarget(const AttackActionSettingId& action, eng::Vec3 targetingPosition);
    EnemyBase* GetCurrentTarget() const; // none when it is dead or has left
    bool HasValidTarget() const { return GetCurrentTarget() != nullptr; }
    void SetCurrentTarget(EnemyBase* target);

    /// One shot, aimed by the caller. None when it can't be shot, or the combatant hasn't that attack.
    ProjectileBase* Launch(const AttackActionSettingId& action, const AttackData& data, const Aim& aim,
        EnemyBase* target = nullptr);

    void OnUpdate(float time);
    void Reset(); // no target, and nothing left to shoot

private:
    struct FireAgainRequest {
        VolleyData Volley;
        IAttackUnit* Unit = nullptr;
        int FireAgain = 0; // shots that are left
        float Interval = 0, Timer = 0; // seconds
        TargetCastData TargetCastData;
        bool KeepTargetPosition = false;
        std::vector<int> TargetSpawnIndexes; // at whom it has shot
    };
    const AttackActionItem& GetAction(const AttackActionSettingId& action) const;
    VolleyData GetVolley(const AttackActionSettingId& action, const AttackData& data) const;
    static TargetCastData GetCastData(const VolleyData& volley);
    void Begin(VolleyData& volley, IAttackUnit& unit, eng::Vec3 target);
    void Chain(const VolleyData& volley, const TargetCastData& cast, const EnemyBase& first);
    void AddFireAgain(const VolleyData& volley, const TargetCastData& cast, IAttackUnit& unit,
        eng::Vec3 aimedAt, const EnemyBase* target);
    void FireAgain(FireAgainRequest& request, float simulationTime);
    void SetOff(AttackMoment moment, const ProjectileAttackActionSetting& setting, const AttackData& data,
        IAttackUnit& unit);

    GameAttackActionAgent& m_Agent;
    IContext& m_Context;
    TargetCastService* m_TargetCastService;
    AttackActionService* m_AttackActionService;
    ProjectileVolley m_Volley;
    eng::Handle<EnemyBase> m_CurrentTarget;
    std::vector<std::unique_ptr<FireAgainRequest>> m_FireAgainRequests, m_SpareRequests;
    std::vector<int> m_ChainTargets;
    EmptyAttackUnit m_EmptyAttackUnit;
};

} // namespace Corvane
