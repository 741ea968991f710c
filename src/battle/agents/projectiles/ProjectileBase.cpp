/*
 * Runs the life of a shot: set up once for each instance, reset at each spawn, then driven by
 * OnUpdate until EndOfLife. An update moves the shot, adds to its travelled distance, places what
 * one sees of it and looks for enemies on the way just flown. Those not on cooldown go to
 * HitTarget of the derived class, which can pass them to HitEnemy; that hands them the attack and
 * tells the attack of hits and kills. The attack and the setup are shared by nearly all steps, so
 * InitializeOnSpawn must run before any update.
 */
#include "battle/agents/projectiles/ProjectileBase.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "engine/base/Log.h"
#include "framework/IContext.h"

namespace Corvane {

using eng::Vec3;

namespace {

constexpr float LongestFlight = 200; // units: beyond every field, for shots that no wall stops

Vec3 Reflect(Vec3 direction, Vec3 normal) // stays level
{
    const Vec3 reflected = glm::reflect(direction, normal);
    return eng::normalise(Vec3(reflected.x, 0, reflected.z));
}

} // namespace

// --- its life

void ProjectileBase::InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context)
{
    // Only the address is kept, so the setting must outlive this instance.
    m_ProjectileSetting = &setting;
    m_TargetingLayers = &context.Settings().Require<GameplayCommonSetting>()->TargetingLayers;
    m_Effects = BattleEffects(context);
    m_HitCooldowns.reserve(64); // who flies through a crowd meets many
}

// Undoes what a former life has left behind: counters, cooldowns, the end mark and the hidden
// parts. The attack is kept by address and must live until it has been told of the end.
void ProjectileBase::InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup)
{
    m_AttackActionInfo = &attack;
    m_Setup = setup;
    if (m_MainVisual && m_RotationSpeed != Vec3(0))
        m_MainVisual->setLocalAngles(m_StartRotation);
    object().setPosition(setup.Position);
    object().setRotation(setup.Rotation);
    // The same enemy can be hit again only after the time the shot needs for 10 units: half a
    // second at a speed of 20. For one that stands, the wait never runs out.
    m_CooldownHit = setup.Speed > 0 ? 10 / setup.Speed : std::numeric_limits<float>::infinity();
    m_LifeTime = m_TraveledDistance = 0;
    m_Bounced = m_EnemyHitCount = 0;
    m_EndOfLife = false;
    m_EndOfLifeCooldownTimer = m_EndOfLifeCooldown;
    m_HitCooldowns.clear();
    // Needs the life time, the cooldown and the emptied list from above. An index of 0 or less
    // protects nobody.
    if (setup.ProtectedSpawnIndex > 0)
        StartHitCooldown(setup.ProtectedSpawnIndex);
    // Uses the travelled distance, just set to 0, so what one sees starts at the muzzle, and is
    // there before it is switched on.
    PlaceVisual();
    object().setActive(true);
    SetOnEndActive(true);
    SetSize(setup.Size);
    m_MoveSound = m_Effects.Play(m_ProjectileSetting->MoveSound, setup.Position);
}

// The hit radius follows the size: a ratio of 0.5 and a size of 3 give 1.5. Effects spawned later
// take the new size too.
void ProjectileBase::SetSize(float size)
{
    m_Setup.Size = m_EffectSize = size;
    m_HitRadius = m_HitRadiusSizeRatio * size;
    for (const eng::Handle<eng::Object>& scaled : m_SizeScale)
        scaled->setLocalScale(Vec3(size));
}

void ProjectileBase::SetOnEndActive(bool active)
{
    if (m_MainVisual)
        m_MainVisual->setActive(active);
    for (const eng::Handle<eng::Object>& part : m_DisableOnEnd)
        part->setActive(active);
}

void ProjectileBase::OnUpdate(float time)
{
    if (m_EndOfLife) {
        m_EndOfLifeCooldownTimer -= time;
        return;
    }
    m_LifeTime += time;
    // Read before the move, since the search for enemies starts from the old place.
    const Vec3 oldPosition = object().position(), oldForward = object().forward();
    MoveProjectile(oldPosition, oldForward, time);
    m_TraveledDistance += glm::distance(oldPosition, object().position()); // those that stand live on
    PlaceVisual();
    TargetCollisionDetection(oldPosition, oldForward, time);
    // Moving or hitting may have ended it already, and a second EndOfLife would tell the attack
    // twice.
    if (!m_EndOfLife && m_TraveledDistance > LongestFlight)
        EndOfLife(EndEffect::Hidden, object().position());
    m_Effects.KeepAlive(m_MoveSound);
}

// Call it once in a life. Shown adds the closing effects, Hidden leaves them out; the rest is the
// same. Unless a place is given, the next attack starts where the object is, so callers that end
// it at a hit move the object there first.
void ProjectileBase::EndOfLife(
    EndEffect effect, Vec3 position, int protectedSpawnIndex, std::optional<Vec3> nextAttackAt)
{
    if (effect == EndEffect::Shown) {
        m_Effects.Spawn(m_ProjectileSetting->EndOfLife, position, object().rotation(), m_EffectSize);
        m_Effects.Feel(m_ProjectileSetting->EndOfLifeFeelActionId, {.Position = position});
    }
    // The handle is emptied as well, because OnUpdate still passes it to KeepAlive after this.
    m_Effects.Stop(std::exchange(m_MoveSound, {}));
    m_EndOfLife = true;
    SetOnEndActive(false);
    for (const eng::Handle<eng::ParticleEffect>& particles : m_StopParticlesOnEnd)
        particles->stop();
    // Told last, so that whatever the attack does in answer finds the shot already ended.
    m_AttackActionInfo->Tell(AttackMoment::End,
        {nextAttackAt.value_or(object().position()), object().forward(), protectedSpawnIndex});
}

// --- moving

void ProjectileBase::PlaceVisual()
{
    const MuzzleGlide& glide = m_Setup.Glide;
    if (!m_MainVisual)
        return;
    // Only the visual is shifted; the object stays on the low way where hits are tested.
    m_MainVisual->setPosition(object().position() + glide.At(m_TraveledDistance));
    // A spinning visual keeps its own turning. Others point along the way they seem to fly: a
    // glide from 4 units up down to 0 over a length of 8, without bend, tilts them by 0.5 down for
    // each unit forward.
    if (m_RotationSpeed == Vec3(0))
        m_MainVisual->setForward(object().forward() + glide.Slope(m_TraveledDistance));
}

void ProjectileBase::MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time)
{
    MoveBounce(oldPosition, oldForward, m_Setup.Speed * time);
    if (m_MainVisual && m_RotationSpeed != Vec3(0))
        m_MainVisual->setLocalRotation(
            m_MainVisual->localRotation() * eng::fromAngles(m_RotationSpeed * time));
}

// Flies the way of one frame in pieces from wall to wall. With 5 units to go and a wall after 2,
// the other 3 are flown in the reflected direction, where the next wall is looked for. Each round
// uses up a bounce, so the loop ends at the latest when none is left.
void ProjectileBase::MoveBounce(Vec3 position, Vec3 direction, float travelDistance, bool isFirstOfFrame)
{
    while (true) {
        eng::Hit hit;
        const bool isBlocked = travelDistance > 0
            && eng::Colliders::current().ray(
                {position, direction}, travelDistance, EnvironmentLayerMask(), {&hit, 1});
        if (!isBlocked)
            break;
        if (auto* struck = eng::as<ICollideWithProjectile>(hit.collider->owner()))
            struck->Collide();
        m_Effects.Play(m_ProjectileSetting->HitSound, hit.point);
        m_Effects.Spawn(m_ProjectileSetting->HitEnvironment, hit.point, eng::Quat(1, 0, 0, 0), m_EffectSize);
        // CheckBounce has already placed the ended shot; going on would carry it beyond the wall.
        if (CheckBounce(hit.point, direction, isFirstOfFrame))
            return;
        travelDistance -= glm::distance(position, hit.point);
        position = hit.point;
        direction = Reflect(direction, hit.normal);
        isFirstOfFrame = false;
    }
    object().setPosition(position + direction * travelDistance);
    if (!isFirstOfFrame)
        object().setForward(direction);
}

// True means that the shot has ended here. With a Bounce of 2 the first two calls let it go on and
// the third ends it. If this is the first wall of the frame it stops one hit radius before it,
// otherwise at the point itself.
bool ProjectileBase::CheckBounce(Vec3 hitPosition, Vec3 direction, bool isFirstOfFrame)
{
    if (m_Bounced < m_Setup.Bounce) {
        ++m_Bounced;
        return false;
    }
    object().setPosition(isFirstOfFrame ? hitPosition - direction * m_HitRadius : hitPosition);
    object().setForward(direction);
    EndOfLife(EndEffect::Shown, hitPosition);
    return true;
}

void ProjectileBase::DoBounce(Vec3 normal, Vec3 hitPosition, float travelDistance, int hitTargetSpawnIndex)
{
    const Vec3 direction = Reflect(object().forward(), normal);
    if (CheckBounce(hitPosition, direction, true))
        return;
    // On its new course it may hit again whom it met before, except the one it has just bounced
    // off, which it would still touch.
    m_HitCooldowns.clear();
    if (hitTargetSpawnIndex > 0)
        StartHitCooldown(hitTargetSpawnIndex);
    const float left = travelDistance - glm::distance(hitPosition, object().position());
    object().setPosition(hitPosition + direction * left);
    object().setForward(direction);
}

// --- hitting

bool ProjectileBase::CanBeHit(int targetSpawnIndex) const
{
    const auto cooldown = std::ranges::find(m_HitCooldowns, targetSpawnIndex, &HitCooldown::SpawnIndex);
    return cooldown == m_HitCooldowns.end() || m_LifeTime > cooldown->Until;
}

// Keeps one entry for each enemy: its own is renewed, otherwise one that has run out is
// overwritten, and only then does the list grow. The order of the entries therefore means nothing.
void ProjectileBase::StartHitCooldown(int targetSpawnIndex)
{
    const HitCooldown started{targetSpawnIndex, m_LifeTime + m_CooldownHit};
    auto place = std::ranges::find(m_HitCooldowns, targetSpawnIndex, &HitCooldown::SpawnIndex);
    if (place == m_HitCooldowns.end()) // one that is over makes room
        place = std::ranges::find_if(
            m_HitCooldowns, [this](const HitCooldown& old) { return m_LifeTime > old.Until; });
    if (place == m_HitCooldowns.end())
        m_HitCooldowns.push_back(started);
    else
        *place = started;
}

IEnemyTarget* ProjectileBase::GetEnemy(const eng::Collider* collider)
{
    return eng::as<IEnemyTarget>(collider->owner());
}

// Sweeps the whole way from the old place to the new one, so a fast shot doesn't skip enemies
// between two frames. It takes at most 32 hits in one frame.
void ProjectileBase::TargetCollisionDetection(Vec3 oldPosition, Vec3, float)
{
    const Vec3 path = object().position() - oldPosition;
    const Vec3 direction = eng::normalise(path);
    std::array<eng::Hit, 32> hits;
    const int found = Sweep(oldPosition, direction, glm::length(path), hits);
    size_t count = 0;
    for (int i = 0; i < found; ++i) {
        eng::Hit& hit = hits[static_cast<size_t>(i)];
        const IEnemyTarget* enemy = GetEnemy(hit.collider);
        if (!enemy || !CanBeHit(enemy->GetSpawnIndex()))
            continue;
        StartHitCooldown(enemy->GetSpawnIndex()); // by design: also if the hit does no harm
        // Moves the hits that count to the front. HitTarget gets only these, and may rely on
        // GetEnemy not being null for them.
        hits[count++] = hit;
    }
    if (count > 0) // also on the way to a wall that has just ended it
        HitTarget(std::span(hits).first(count), direction);
}

// An enemy that the sphere touches from the start has a distance of 0, and gets the start of the
// sweep as its hit point.
int ProjectileBase::Sweep(Vec3 from, Vec3 direction, float length, std::span<eng::Hit> hits)
{
    const int found = eng::Colliders::current().sweepSphere(
        from, m_HitRadius, direction, length, EnemyHitLayerMask(), hits);
    for (eng::Hit& hit : hits.first(static_cast<size_t>(found)))
        if (hit.distance <= 0)
            hit.point = from;
    return found;
}

// Sweeps a broad front: a half of (2, 0, 0) with a radius of 0.5 covers 5 units from side to side.
// Its middle can be far from an enemy touched at the start, so that one is hit at its own place,
// at the height of the sweep.
int ProjectileBase::SweepWide(
    Vec3 from, Vec3 half, Vec3 direction, float length, std::span<eng::Hit> hits) const
{
    const int found = eng::Colliders::current().sweepCapsule(
        from - half, from + half, m_HitRadius, direction, length, EnemyHitLayerMask(), hits);
    for (eng::Hit& hit : hits.first(static_cast<size_t>(found)))
        if (hit.distance <= 0) {
            const Vec3 place = hit.collider->object().position();
            hit.point = {place.x, from.y, place.z};
        }
    return found;
}

void ProjectileBase::StrikeAround(Vec3 centre, float radius)
{
    Found found;
    // Lives for this call only, so the next pulse can strike the same enemies again.
    StruckOnce struck;
    const int count = eng::Colliders::current().overlapSphere(centre, radius, EnemyHitLayerMask(), found);
    ForEachEnemy(found, count, struck, [this](IEnemyTarget& target, const eng::Collider& collider) {
        HitEnemy(target, collider.object().position(), Vec3(0));
    });
}

// All hits share one attack, so a multiplier given for this hit is put back at the end; without
// one the attack's own stays. Place and direction are written before HitBy, because the target
// gets them with the attack. Only a hit that hurts is counted, told and shown, and a kill is told
// after its hit.
bool ProjectileBase::HitEnemy(
    IEnemyTarget& target, Vec3 hitPosition, Vec3 hitDirection, std::optional<float> damageMultiplier)
{
    AttackActionInfo& attack = *m_AttackActionInfo;
    float& multiplier = attack.AttributeAttackInfo.DamageMultiplier;
    const float before = std::exchange(multiplier, damageMultiplier.value_or(multiplier));
    attack.AttackMetaData.Position = hitPosition;
    attack.AttackMetaData.Direction = hitDirection;
    const bool hasHurt = target.HitBy(attack);
    if (hasHurt) {
        ++m_EnemyHitCount;
        const SubAttackInfo next{hitPosition, object().forward(), target.GetSpawnIndex()};
        attack.Tell(AttackMoment::Hit, next);
        if (!target.IsValidTarget())
            OnEnemyKilled(next);
        m_Effects.Feel(m_ProjectileSetting->HitFeelActionId, {.Position = hitPosition});
        m_Effects.Play(m_ProjectileSetting->HitSound, hitPosition);
        m_Effects.Spawn(m_ProjectileSetting->HitEnemy, hitPosition, object().rotation(),
            m_ScaleEnemyHitBySize ? m_Setup.Size : 1);
    }
    multiplier = before;
    return hasHurt;
}

// A step of its own, so that a derived shot can hold the news of a kill back.
void ProjectileBase::OnEnemyKilled(const SubAttackInfo& info)
{
    m_AttackActionInfo->Tell(AttackMoment::Kill, info);
}

// Call it after HitEnemy, which does the counting. With a Penetration of 2 the shot goes on after
// the first and second enemy hurt and ends at the third. The last one struck is passed on as
// protected for the next attack.
bool ProjectileBase::CheckPenetration(Vec3 hitPosition, int protectedSpawnIndex)
{
    if (m_EnemyHitCount <= m_Setup.Penetration)
        return true;
    // A wall may have ended it in this same frame, before its hits were handled.
    if (!m_EndOfLife) {
        object().setPosition(hitPosition);
        EndOfLife(EndEffect::Hidden, hitPosition, protectedSpawnIndex);
    }
    return false;
}

std::optional<ProjectileBase::Edge> ProjectileBase::FindEdge(const eng::Ray& ray, float reach) const
{
    eng::Hit hit;
    if (!eng::Colliders::current().ray(ray, reach, EnvironmentLayerMask(), {&hit, 1}))
        return {};
    return Edge{hit.point, Reflect(ray.direction, hit.normal)};
}

// For beams that can't do without an edge: if none is found, they get one at full reach that turns
// them straight back.
ProjectileBase::Edge ProjectileBase::RequireEdge(const eng::Ray& ray, float reach) const
{
    if (const std::optional<Edge> edge = FindEdge(ray, reach))
        return *edge;
    eng::logError("A beam has found no edge of the field", this);
    return {ray.at(reach), -ray.direction};
}

// The owner may be gone; its power is then 0, which counts as switched off where extras ask for
// more than 0.
double ProjectileBase::OwnerPower(const AttributeSettingId& attribute) const
{
    const GameAttackActionAgent* owner = m_AttackActionInfo->AttackOwner();
    return owner ? owner->GetAgentAttributePower(attribute) : 0;
}

// Whom a shot can hit depends on who fired it, so this holds only once the setup is in place.
eng::LayerMask ProjectileBase::EnemyHitLayerMask() const
{
    return m_Setup.Owner == AttackOwner::Player ? m_TargetingLayers->m_EnemyAllHitLayer
                                                : m_TargetingLayers->m_PlayerHitLayer;
}

eng::LayerMask ProjectileBase::EnvironmentLayerMask() const
{
    return m_TargetingLayers->m_EnvironmentLayer;
}

} // namespace Corvane
