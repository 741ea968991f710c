/*
 * Turns one volley into projectiles. CastAt aims at an enemy and Cast along a direction; both lay
 * out the shots with the help of m_Points, turn them into aims and pass these to Fire, which
 * launches them one by one. Launch makes the attack info and either spawns the projectile at once
 * or queues it in m_CastProjectileDelays. OnUpdate must keep running for queued shots to leave,
 * and Clear gives back the infos of those still waiting.
 */
#include "battle/agents/attacks/ProjectileVolley.h"

#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/Borrowed.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/field/FieldDescription.h"
#include "device/ISoundService.h"
#include "engine/data/Random.h"

namespace Corvane {

using eng::Vec3;

namespace {

constexpr float ProjectileOffset = 0.2f; // so that shots start in front of who shoots
// Seconds; a shot that is due within this time isn't queued but leaves at once.
constexpr float LeastDelay = 0.001f;

Vec3 AtHeight(Vec3 point, float height)
{
    return {point.x, height, point.z};
}

} // namespace

// The sound service is optional, hence Get and the null checks; the other two are required.
ProjectileVolley::ProjectileVolley(GameAttackActionAgent& agent, IContext& context)
    : m_Agent(agent)
    , m_FieldDescription(context.Services().Require<FieldDescription>())
    , m_ProjectileManager(context.Services().Require<ProjectileManager>())
    , m_SoundService(context.Services().Get<ISoundService>())
{
}

// Only the height of a plane counts. FirePosition keeps the height from which the shot is fired.
float ProjectileVolley::ShootingPlaneHeight(Corvane::ShootingPlane plane, Vec3 firePosition) const
{
    switch (plane) {
    case ShootingPlane::Normal:
        return m_FieldDescription->GetNormalShootingPlanePosition().y;
    case ShootingPlane::Ground:
        return m_FieldDescription->GetGroundShootingPlanePosition().y;
    case ShootingPlane::FirePosition:
        break;
    }
    return firePosition.y;
}

// Appends directions, not places, to m_Points, which the caller must have cleared.
void ProjectileVolley::AddFan(const VolleyData& volley, Vec3 from, Vec3 aim)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    // Brought to the height of `from`, so that the direction to it is level.
    const Vec3 farTarget = AtHeight(m_FieldDescription->GetFarEnemyMiddleTarget(), from.y);
    VolleyGeometry::AddDirections({aim, eng::normalise(farTarget - from), volley.Figures.ProjectilesCount,
                                      setting.MultipleProjectilesAngleSpan, setting.SkipCenterProjectile},
        m_Points);
}

void ProjectileVolley::AddRow(const VolleyData& volley, Vec3 from, Vec3 aim, std::vector<Aim>& aims)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    const float reach = volley.Figures.AttackRadiusMax;
    const int count = volley.Figures.ProjectilesCount;
    // A Row starts along the field's start line, wherever the shooter stands; the other row is
    // laid out from the shooter towards the aim. In both, the shots fly parallel.
    if (setting.ProjectileCastBy == ProjectileCastingBy::Row)
        VolleyGeometry::AddStartLineRow(m_FieldDescription->GetStartLine(), count, from.y, m_Points);
    else
        VolleyGeometry::AddDirectionRow(
            from, from + aim * reach, count, setting.DirectionRowData, from.y, m_Points);
    const Vec3 offset = setting.UseProjectileOffset ? aim * ProjectileOffset : Vec3(0);
    // The end is measured from the start without the offset: with a reach of 10 and an offset of
    // 0.2 a shot has 9.8 to go.
    for (const Vec3 start : m_Points)
        aims.push_back({start + offset, aim, {}, start + aim * reach});
}

void ProjectileVolley::CastAt(const VolleyData& volley, EnemyBase& target, int chainIndex)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    const Vec3 fireFrom = volley.ProjectileSpawnPosition == ProjectileSpawnPosition::TargetOrigin
        ? target.GetPosition()
        : volley.Attack.FirePosition;
    const float height = ShootingPlaneHeight(setting.ShootingPlane, fireFrom);
    // Both at one height, so that the aim is level even if shooter and target stand at different
    // heights.
    const Vec3 from = AtHeight(fireFrom, height), at = AtHeight(target.GetPosition(), height);
    const Vec3 hit
        = VolleyGeometry::PredictedTargetHitPosition(from, at, target.GetVelocity(), volley.Figures.Speed);
    const Vec3 aim = eng::normalise(hit - from);
    const float offset = setting.UseProjectileOffset ? ProjectileOffset : 0;
    target.SetTargetCooldown();

    m_Points.clear();
    // Should spawning lead back to here, the inner cast gets a list of its own. m_Points needs no
    // such care, as it has been read out before Fire.
    Borrowed<Aim> aims(m_Aims);
    switch (setting.ProjectileCastBy) {
    case ProjectileCastingBy::Direction:
        AddFan(volley, from, aim);
        // The offset follows the middle aim, not each direction, so the whole fan starts from one
        // point.
        for (const Vec3 direction : m_Points)
            aims->push_back({from + aim * offset, direction, at, hit});
        break;
    // One shot straight ahead from the start line, whatever ProjectilesCount says; Cast, in
    // contrast, makes that many.
    case ProjectileCastingBy::Position:
        aims->push_back({VolleyGeometry::StartLinePoint(m_FieldDescription->GetStartLine(), at, height)
                + Vec3(0, 0, offset),
            Vec3(0, 0, 1), at, at});
        break;
    case ProjectileCastingBy::Row:
    case ProjectileCastingBy::DirectionRow:
        AddRow(volley, from, aim, *aims);
        // A row is aimed at nobody in particular, so it passes no target and Launch marks none as
        // doomed.
        Fire(volley, *aims, nullptr, chainIndex);
        return;
    }
    Fire(volley, *aims, &target, chainIndex);
}

Vec3 ProjectileVolley::AimOf(const VolleyData& volley, const IAttackUnit& unit, Vec3 from) const
{
    const TargetingModuleType module = volley.Action->Setting.TargetModuleType;
    // The order decides: the player's aim beats a random direction, which beats a kept position.
    // With none of them the shot goes along +z.
    if (module == TargetingModuleType::ManualByDirection || unit.IsManualTargeting())
        return eng::forward(unit.GetRotation());
    if (module == TargetingModuleType::ManualByRandomDirection)
        return eng::forward(eng::fromAngles({0, eng::sharedRandom().range(0.f, 360.f), 0}));
    if (volley.Attack.TargetPositionToKeep)
        return eng::normalise(AtHeight(*volley.Attack.TargetPositionToKeep, from.y) - from);
    return {0, 0, 1};
}

void ProjectileVolley::Cast(const VolleyData& volley, const IAttackUnit& unit)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    const Vec3 fireFrom = volley.Attack.FirePosition;
    const Vec3 from = AtHeight(fireFrom, ShootingPlaneHeight(setting.ShootingPlane, fireFrom));
    const Vec3 aim = AimOf(volley, unit, from);
    const Vec3 start = from + (setting.UseProjectileOffset ? aim * ProjectileOffset : Vec3(0));

    m_Points.clear();
    Borrowed<Aim> aims(m_Aims);
    switch (setting.ProjectileCastBy) {
    case ProjectileCastingBy::Direction:
        AddFan(volley, from, aim);
        for (const Vec3 direction : m_Points) {
            // A wanted distance above 0 is used as it is, else the shot ends 3 to 5 units away.
            // The random number is drawn in either case.
            const float near = eng::sharedRandom().range(3.f, 5.f), wanted = volley.Attack.AimDistance;
            aims->push_back({start, direction, {}, start + direction * (wanted > 0 ? wanted : near)});
        }
        break;
    case ProjectileCastingBy::Position:
        // A negative count would turn into a huge size_t, so it is raised to 0. The shots are
        // identical copies.
        aims->assign(static_cast<size_t>(std::max(volley.Figures.ProjectilesCount, 0)),
            Aim{start, aim, {}, start + aim});
        break;
    case ProjectileCastingBy::Row:
    case ProjectileCastingBy::DirectionRow:
        AddRow(volley, from, aim, *aims);
        break;
    }
    Fire(volley, *aims, nullptr, 0);
}

void ProjectileVolley::Fire(
    const VolleyData& volley, const std::vector<Aim>& aims, EnemyBase* target, int chainIndex)
{
    const ProjectileAttackActionSetting& setting = volley.Action->Setting;
    // Once for the volley, not for each projectile.
    if (m_SoundService)
        m_SoundService->Play(setting.AttackSound);
    // A handle, asked anew before each shot, because the enemy may be gone by the time a later one
    // is launched.
    const eng::Handle<EnemyBase> aimedAt(target);
    for (size_t i = 0; i < aims.size(); ++i) {
        ProjectileSetup setup = GetSetup(volley, aims[i]);
        setup.CastIndex = static_cast<int>(i);
        setup.ChainIndex = chainIndex;
        // A spread of 0.2 turns a speed of 10 into something from 8 to 12, drawn for each shot.
        if (const float spread = setting.ProjectileSpeedDispersion; spread > 0)
            setup.Speed *= 1 + eng::sharedRandom().range(-spread, spread);
        Launch(volley, setup, aimedAt.get());
    }
}

ProjectileSetup ProjectileVolley::GetSetup(const VolleyData& volley, const Aim& aim) const
{
    ProjectileSetup setup;
    // Assigns only the ShotFigures part; the other fields are filled in below.
    static_cast<ShotFigures&>(setup) = volley.Figures;
    setup.Owner = m_Agent.OwnerType();
    setup.Position = aim.Position;
    setup.Rotation = eng::look(aim.Direction);
    setup.Target = aim.Target;
    setup.HitPosition = aim.HitPosition;
    setup.ProtectedSpawnIndex = volley.Attack.ProtectedSpawnIndex;
    // The way from the shot's start to the muzzle: a muzzle at height 1 and a start at height 3
    // give -2. The length is the distance to the hit only if there is a target.
    if (volley.Attack.Muzzle)
        setup.Glide = {*volley.Attack.Muzzle - aim.Position,
            aim.Target ? glm::distance(aim.Position, aim.HitPosition) : MuzzleGlide::Free};
    return setup;
}

ProjectileBase* ProjectileVolley::Launch(const VolleyData& volley, const Aim& aim, EnemyBase* target)
{
    if (m_SoundService)
        m_SoundService->Play(volley.Action->Setting.AttackSound);
    return Launch(volley, GetSetup(volley, aim), target);
}

ProjectileBase* ProjectileVolley::Launch(
    const VolleyData& volley, const ProjectileSetup& setup, EnemyBase* target)
{
    const AttackData& attack = volley.Attack;
    // Made now even for a shot that has to wait, so its damage comes from the stats at the time of
    // the cast.
    AttackActionInfo& info = m_Agent.CreateAttackInfo(
        *volley.Action, attack.DamageMultiplier, attack.ActionGroupId, attack.IsManualAttack);
    // With AttackDelay 0.1 and 0.05 s already passed, the shot with index 2 waits 0.15 s. The
    // first one has nothing to wait for.
    const float delay
        = volley.Figures.AttackDelay * static_cast<float>(setup.CastIndex) - attack.SimulationTime;
    if (delay > LeastDelay) {
        m_CastProjectileDelays.push_back({&info, setup, delay});
        return nullptr;
    }
    // Asked only for the first shot of a volley, and before Start hands the info on to the
    // projectile.
    if (target && setup.CastIndex == 0)
        if (target->WillBeDeadAfterAttack(info))
            target->MarkAsDoomed();
    return Start(info, setup, attack.SimulationTime);
}

ProjectileBase* ProjectileVolley::Start(
    AttackActionInfo& info, const ProjectileSetup& setup, float simulationTime)
{
    ProjectileBase* projectile = m_ProjectileManager->Spawn(info, setup);
    // Catches up on time already passed: with 0.03 the new projectile is moved on by 0.03 s at
    // once.
    if (projectile && simulationTime > 0)
        m_ProjectileManager->Update(*projectile, simulationTime);
    return projectile;
}

void ProjectileVolley::OnUpdate(float time)
{
    // Backwards, so that erasing an entry doesn't shift those still to be visited.
    for (size_t i = m_CastProjectileDelays.size(); i-- > 0;) {
        CastProjectileDelay& cast = m_CastProjectileDelays[i];
        cast.TimeLeft -= time;
        if (cast.TimeLeft >= 0)
            continue;
        // A copy, since `cast` refers into the vector and is invalid after the erase. The entry is
        // gone before Start runs, so it can't be fired twice.
        const CastProjectileDelay due = cast;
        m_CastProjectileDelays.erase(m_CastProjectileDelays.begin() + static_cast<ptrdiff_t>(i));
        // What is overdue is made up for: 0.01 s left and a step of 0.03 s move the projectile on
        // by 0.02 s.
        Start(*due.Info, due.Setup, -due.TimeLeft);
    }
}

void ProjectileVolley::Clear()
{
    // Waiting shots already hold an info from the service, and no projectile will give it back for
    // them.
    for (const CastProjectileDelay& cast : m_CastProjectileDelays)
        m_Agent.ReturnAttackInfo(*cast.Info);
    m_CastProjectileDelays.clear();
}

} // namespace Corvane
