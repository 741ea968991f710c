/*
 * Runs the attacks of one combatant from the choice of a target to the last repeated volley.
 * Attack numbers the attack, sets off what starts with it, casts the volley, leaps on along a
 * chain and queues the volleys that follow, which OnUpdate fires when they are due. Attacks set
 * off by others come back through SetOff into Attack, so these methods can run nested and
 * m_CurrentTarget may change in between. Reset drops the target and the waiting volleys.
 */
#include "battle/agents/attacks/AttackSequence.h"

#include "battle/agents/attacks/AttackActionService.h"
#include "battle/agents/attacks/Borrowed.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "engine/data/Random.h"
#include "framework/Condition.h"

namespace Corvane {

using eng::Vec3;

AttackSequence::AttackSequence(GameAttackActionAgent& agent, IContext& context)
    : m_Agent(agent)
    , m_Context(context)
    , m_TargetCastService(context.Services().Require<TargetCastService>())
    , m_AttackActionService(context.Services().Require<AttackActionService>())
    , m_Volley(agent, context)
{
}

const AttackActionItem& AttackSequence::GetAction(const AttackActionSettingId& action) const
{
    // Throws for an action that InitAttack hasn't built; Launch checks first and gives null
    // instead.
    if (const AttackActionItem* item = m_Agent.GetActionItem(action))
        return *item;
    throw eng::Error(eng::ErrorKind::InvalidState, "this combatant has no attack " + action.ToString());
}

VolleyData AttackSequence::GetVolley(const AttackActionSettingId& id, const AttackData& data) const
{
    const AttackActionItem& action = GetAction(id);
    // The figures are read here once and travel with the volley, so repeated volleys fly with
    // those of the first even if bonuses change meanwhile.
    return {&action, data, m_Agent.GetFigures(action), action.Setting.ProjectileSpawnPosition};
}

TargetCastData AttackSequence::GetCastData(const VolleyData& volley)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    return {volley.Attack.WantedTargetingPosition, volley.Figures.AttackRadiusMin,
        volley.Figures.AttackRadiusMax, setting.TargetCastingType, setting.TargetSelectingType,
        setting.TargetingOrigin, setting.GroundLevelType, volley.Attack.ProtectedSpawnIndex};
}

// --- one attack

bool AttackSequence::Attack(const AttackActionSettingId& id, const AttackData& data, IAttackUnit& unit)
{
    VolleyData volley = GetVolley(id, data);
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    const TargetCastData cast = GetCastData(volley);
    // Without an automatic search the volley is cast with no target, and the answer is true even
    // if nobody is there.
    if (unit.IsManualTargeting()
        || setting.TargetModuleType != TargetingModuleType::AutomaticFindEnemyByCast) {
        // An attack that was set off has a group number already and keeps the manual flag of the
        // one before it.
        if (data.ActionGroupId < 1)
            volley.Attack.IsManualAttack = unit.IsManualTargeting();
        Begin(volley, unit, data.TargetPositionToKeep.value_or(Vec3(0)));
        m_Volley.Cast(volley, unit);
        unit.AttackOnTarget(nullptr);
        AddFireAgain(volley, cast, unit, data.FirePosition + eng::forward(unit.GetRotation()), nullptr);
        return true;
    }

    // The old target survives only if the setting keeps it or the combatant has turned to it;
    // otherwise a new search follows.
    if (!setting.KeepSameTarget && !data.KeepsTarget)
        m_CurrentTarget = nullptr;
    if (!HasValidTarget())
        m_CurrentTarget = m_TargetCastService->FindTarget(cast);
    else if (!setting.KeepSameTarget && m_CurrentTarget->DeathCooldown() > 0) // another shot will fell him
        if (EnemyBase* other = m_TargetCastService->FindTarget(cast))
            m_CurrentTarget = other;
    if (!m_CurrentTarget)
        return false;
    const eng::Handle<EnemyBase> target = m_CurrentTarget; // what it sets off may choose another one
    // Read before anything is cast, because AddFireAgain may need the place after the target is
    // gone.
    const Vec3 aimedAt = target->GetPosition();
    Begin(volley, unit, aimedAt);
    m_Volley.CastAt(volley, *target);
    unit.AttackOnTarget(target.get());
    // The cast may have removed the target. Then there is no chain, and the volleys that follow
    // have no first target to avoid.
    if (target)
        Chain(volley, cast, *target);
    AddFireAgain(volley, cast, unit, aimedAt, target.get());
    if (!HasValidTarget())
        m_CurrentTarget = nullptr;
    return true;
}

/// Numbers the attack, and sets off what starts with it.
void AttackSequence::Begin(VolleyData& volley, IAttackUnit& unit, Vec3 target)
{
    AttackData& data = volley.Attack;
    if (data.ActionGroupId < 1)
        data.ActionGroupId = m_AttackActionService->GetGroupId();
    // Starts from fresh data instead of a copy, so the delay, damage multiplier and protected
    // enemy of the parent don't pass on to the attack set off here.
    AttackData start;
    start.WantedTargetingPosition = start.FirePosition = data.FirePosition;
    start.ActionGroupId = data.ActionGroupId;
    start.IsManualAttack = data.IsManualAttack;
    start.TargetPositionToKeep = target;
    SetOff(AttackMoment::Start, volley.Action->Setting, start, unit);
}

ProjectileBase* AttackSequence::Launch(
    const AttackActionSettingId& id, const AttackData& data, const Aim& aim, EnemyBase* target)
{
    return m_Agent.GetActionItem(id) ? m_Volley.Launch(GetVolley(id, data), aim, target) : nullptr;
}

/// From the first target on to the next that it hasn't hit.
void AttackSequence::Chain(const VolleyData& first, const TargetCastData& cast, const EnemyBase& target)
{
    const int length = first.Figures.TargetChain;
    if (length <= 0)
        return;
    // Spawn indexes hit so far, beginning with the first target; the search leaves them out, so a
    // chain doesn't return to an enemy.
    Borrowed<int> targets(m_ChainTargets);
    targets->push_back(target.GetSpawnIndex());
    VolleyData volley = first;
    // Each leap starts where the last enemy stood, so the muzzle and spawn position of the first
    // shot no longer apply.
    volley.ProjectileSpawnPosition = ProjectileSpawnPosition::FireOrigin;
    volley.Attack.FirePosition = target.GetPosition();
    volley.Attack.Muzzle.reset();
    TargetCastData search = cast;
    search.TargetingPosition = target.GetPosition();
    int hits = 0;
    while (hits < length) {
        EnemyBase* next = m_TargetCastService->FindTarget(search, *targets);
        if (!next)
            return; // the search would find nobody again
        targets->push_back(next->GetSpawnIndex());
        // Read before the cast, which may move or remove the enemy. With a TargetChain of 2, B is
        // cast at as hit 1 from A's place, then C as hit 2 from B's.
        const Vec3 position = next->GetPosition();
        m_Volley.CastAt(volley, *next, ++hits);
        search.TargetingPosition = volley.Attack.FirePosition = position;
    }
}

EnemyBase* AttackSequence::ChooseTarget(const AttackActionSettingId& action, Vec3 targetingPosition)
{
    // Forgetting the target forces a new search, since FindTarget keeps one that is still valid.
    if (!GetAction(action).Setting.KeepSameTarget)
        m_CurrentTarget = nullptr;
    return FindTarget(action, targetingPosition);
}

EnemyBase* AttackSequence::FindTarget(const AttackActionSettingId& action, Vec3 targetingPosition)
{
    if (!HasValidTarget()) {
        AttackData data;
        data.WantedTargetingPosition = targetingPosition;
        m_CurrentTarget = m_TargetCastService->FindTarget(GetCastData(GetVolley(action, data)));
    }
    return m_CurrentTarget.get();
}

EnemyBase* AttackSequence::GetCurrentTarget() const
{
    EnemyBase* target = m_CurrentTarget.get();
    return target && target->IsValidTarget() ? target : nullptr;
}

void AttackSequence::SetCurrentTarget(EnemyBase* target)
{
    m_CurrentTarget = target;
}

// --- attacks that follow

void AttackSequence::SetOff(AttackMoment moment, const AttackActionInfo& attack, const SubAttackInfo& info)
{
    AttackData data;
    // Both the search and the shots begin where the first attack struck; the kept position, one
    // Forward further on, gives the direction if there is no target.
    data.WantedTargetingPosition = data.FirePosition = info.Position;
    data.ProtectedSpawnIndex = info.ProtectedSpawnIndex;
    data.ActionGroupId = attack.ActionGroupId;
    data.IsManualAttack = attack.IsManualAttack;
    data.TargetPositionToKeep = info.Position + info.Forward;
    SetOff(moment, *attack.Action, data, m_EmptyAttackUnit);
}

void AttackSequence::SetOff(AttackMoment moment, const ProjectileAttackActionSetting& setting,
    const AttackData& data, IAttackUnit& unit)
{
    // The moment is the index, so the enum and GetSubAttacks must keep the same order: Kill is 2
    // and gives KillSubAttack.
    const SubAttack& attack = *setting.GetSubAttacks().at(static_cast<size_t>(moment));
    if (!attack.HasAction())
        return;
    // A condition decides alone, and the attribute then isn't looked at. Without one, a power that
    // rounds to 0 counts as not having the attribute.
    if (attack.ActivateCondition ? !IsTrue(attack.ActivateCondition.get(), m_Context)
                                 : !attack.ActivateAttributeId.IsEmpty()
                && eng::nearest(m_Agent.GetAgentAttributePower(attack.ActivateAttributeId)) == 0)
        return;
    // With a chance of 0.25, a draw of 0.2 passes and 0.25 doesn't. At 1 nothing is drawn.
    if (moment == AttackMoment::Kill && setting.KillSubAttackChance < 1
        && eng::sharedRandom().share() >= static_cast<double>(setting.KillSubAttackChance))
        return;
    Attack(attack.AttackId, data, unit);
}

// --- shooting again

void AttackSequence::AddFireAgain(const VolleyData& volley, const TargetCastData& cast, IAttackUnit& unit,
    Vec3 aimedAt, const EnemyBase* target)
{
    const AttackFigures& figures = volley.Figures;
    if (figures.FireAgain <= 0)
        return;
    // Finished requests are used again, so their lists keep the memory they have.
    if (m_SpareRequests.empty())
        m_SpareRequests.push_back(std::make_unique<FireAgainRequest>());
    m_FireAgainRequests.push_back(std::move(m_SpareRequests.back()));
    m_SpareRequests.pop_back();

    FireAgainRequest& request = *m_FireAgainRequests.back();
    request.Volley = volley;
    // Kept as a plain pointer: the unit must live until the last volley is fired or Reset is
    // called.
    request.Unit = &unit;
    request.FireAgain = figures.FireAgain;
    request.Interval = figures.FireAgainInterval;
    request.Timer = 0;
    request.TargetCastData = cast;
    // Later searches may reach further than the first: 10 with an increase of 1.5 becomes 15.
    request.TargetCastData.AttackRadiusMax *= figures.MaxRadiusIncrease;
    request.KeepTargetPosition // of an aimed shot, too: the player may have let go by then
        = volley.Action->Setting.KeepFirstTargetPositionForFireAgain || unit.IsManualTargeting();
    // The copied volley may bring a kept position from its own caller, which must not stay unless
    // this request keeps one.
    request.Volley.Attack.TargetPositionToKeep.reset();
    if (request.KeepTargetPosition)
        request.Volley.Attack.TargetPositionToKeep = aimedAt;
    request.TargetSpawnIndexes.clear();
    if (target)
        request.TargetSpawnIndexes.push_back(target->GetSpawnIndex());
}

void AttackSequence::OnUpdate(float time)
{
    m_Volley.OnUpdate(time);
    // Backwards, so that erasing skips nobody, and a request added by a shot waits for the next
    // update. The requests are held by pointer, so the reference stays good when the list grows.
    for (size_t i = m_FireAgainRequests.size(); i-- > 0;) {
        FireAgainRequest& request = *m_FireAgainRequests[i];
        // With an interval of 0.25, a timer of 0.125 and a frame of 0.5, 0.625 has passed: 2
        // volleys are due and 0.125 stays on the timer. The first was due 0.375 ago, the second
        // 0.125. With an interval of 0 all remaining volleys go now.
        const float passed = time + request.Timer;
        const bool allAtOnce = request.Interval <= 0;
        const int due = allAtOnce ? request.FireAgain : eng::cut<int>(passed / request.Interval);
        request.Timer = allAtOnce ? 0 : passed - request.Interval * static_cast<float>(due);
        for (int shot = 1; shot <= due && request.FireAgain > 0; ++shot) {
            --request.FireAgain;
            FireAgain(request, passed - request.Interval * static_cast<float>(shot));
        }
        if (request.FireAgain > 0)
            continue;
        m_SpareRequests.push_back(std::move(m_FireAgainRequests[i]));
        m_FireAgainRequests.erase(m_FireAgainRequests.begin() + static_cast<ptrdiff_t>(i));
    }
}

void AttackSequence::FireAgain(FireAgainRequest& request, float simulationTime)
{
    // A repeated volley keeps the group number but goes through neither Begin nor Chain, so it
    // sets off no start attack and doesn't leap on.
    VolleyData volley = request.Volley;
    volley.Attack.SimulationTime = simulationTime;
    const bool isAutomatic
        = volley.Action->Setting.TargetModuleType == TargetingModuleType::AutomaticFindEnemyByCast;
    if (request.Unit->IsManualTargeting() || !isAutomatic || request.KeepTargetPosition) {
        m_Volley.Cast(volley, *request.Unit);
        request.Unit->AttackOnTarget(nullptr);
        return;
    }
    // Prefers enemies that this request hasn't aimed at yet; when none is left, it may choose one
    // of them again.
    EnemyBase* target = m_TargetCastService->FindTarget(request.TargetCastData, request.TargetSpawnIndexes);
    if (!target)
        target = m_TargetCastService->FindTarget(request.TargetCastData);
    // It was already taken off the count, so it isn't made up for later.
    if (!target)
        return; // the shot is lost
    // The cast may remove the enemy; the handle then gives the unit null instead of a dead
    // pointer.
    const eng::Handle<EnemyBase> aimedAt(target);
    request.TargetSpawnIndexes.push_back(target->GetSpawnIndex());
    m_Volley.CastAt(volley, *target);
    request.Unit->AttackOnTarget(aimedAt.get());
}

void AttackSequence::Reset()
{
    m_Volley.Clear();
    m_CurrentTarget = nullptr;
    // Volleys still waiting are dropped unfired, and their requests go back to the spares.
    while (!m_FireAgainRequests.empty()) {
        m_SpareRequests.push_back(std::move(m_FireAgainRequests.back()));
        m_FireAgainRequests.pop_back();
    }
}

} // namespace Corvane
