/*
 * Takes an enemy through its lives and holds what its kinds share. OnNewInstance connects
 * services, colliders and listeners; Spawn resets it for one life, and the next OnUpdate starts
 * its states. HitBy passes an attack to the attack agent, and DamageReceived shows the result and,
 * at no health, only sets m_ShouldBeDead. OnDead plays the end and starts m_DespawnTimer, after
 * which Despawn gives the instance back to its AgentService. m_SpawnState tells which of these
 * phases it is in.
 */
#include "battle/agents/enemies/EnemyBase.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/AgentHitEffect.h"
#include "battle/agents/enemies/EnemyGameplayBar.h"
#include "battle/agents/enemies/IEnemyAbility.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"
#include "engine/collision/Colliders.h"
#include "engine/data/Random.h"
#include "framework/IContext.h"
#include "ui/flyovers/FlyOverSetting.h"

namespace Corvane {

using eng::Vec3;

namespace {

constexpr float NearestToWall = 1; // units before it that stay free

} // namespace

EnemyBase::EnemyBase() = default;
EnemyBase::~EnemyBase() = default;

// --- its lives

void EnemyBase::OnNewInstance(const EnemySettingId& enemyId, IContext& context)
{
    DependencyLocator& services = context.Services();
    m_Id = enemyId;
    m_EnemySetting = &*enemyId;
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_Effects = BattleEffects(context);
    m_ShieldHitFlyOver = context.Settings<FlyOverSettingCollection>().EnemyHitDefenseProperty;
    m_WallDefendedBase = services.Require<WallDefendedBase>();
    m_FieldDescription = services.Require<FieldDescription>();
    // Whoever finds a collider gets to the enemy through this owner, as FindFellows does.
    for (const eng::Handle<eng::Collider>& collider : m_HitColliders)
        collider->setOwner(this);
    // They stay off until BeginStates, so neither a waiting instance nor one that has just spawned
    // has active colliders.
    SetCollidersActive(false);
    m_Bars.Begin(m_HealthBar.get(), m_DefenseBar.get());
    if (m_AgentHitEffect)
        m_AgentHitEffect->OnNewInstance(*m_GameplayCommonSetting);

    // This comes before any AttributePower below, because that reads from this agent.
    m_AttackActionAgent.Initialize(context);
    m_AttackActionAgent.InitEnemy(enemyId);
    m_AttackActionAgent.GetAttributeAgent().RegisterDamageListener(*this);
    m_AttackActionAgent.GetBuffAgent().RegisterBuffListener(m_EnemyBuffBehaviour);
    const GameplayCommonSetting& common = *m_GameplayCommonSetting;
    m_TargetingDistanceBonus = AttributePower(common.TargetingBonusAttributeId);
    m_ProjectileBreaker = AttributePower(common.ProjectileBreakerAttributeId);

    for (eng::Component* component : object().components())
        if (auto* ability = eng::as<IEnemyAbility>(component)) {
            ability->OnEnemyNewInstance(*this);
            m_Abilities.push_back(ability);
        }
    // Comes last, since overrides already read the common setting and figures such as
    // CooldownPower while they build their states.
    CreateEnemyStates(m_States);
}

void EnemyBase::Spawn(Vec3 worldPosition, AgentService& owner, int spawnIndex)
{
    m_SpawnState = SpawnState::Spawned;
    m_SpawnIndex = spawnIndex;
    m_AgentOwner = &owner;
    object().setPosition({worldPosition.x, 0, worldPosition.z});
    object().setForward({0, 0, -1});
    StepAside(Vec3(0));
    // Must come before the figures are read, so that speed and defense belong to this life and not
    // to the one before.
    m_AttackActionAgent.ResetAgent();
    const float slowest = AttributePower(Common().MoveSpeedAttributeId); // cards may have changed it
    const float fastest = AttributePower(Common().MaxMoveSpeedMultiplierAttributeId);
    // A multiplier below 1 counts as 1, so the range doesn't end below its start. A slowest speed
    // of 2 with 1.5 gives 2 to 3; with 0 it stays 2.
    m_MovementSpeed = eng::sharedRandom().range(slowest, slowest * std::max(fastest, 1.f));
    m_AttackSpeed = AttributePower(Common().EnemyAttackMoveSpeedAttributeId);

    ShouldRegisterDeath = true;
    m_ShouldBeDead = m_IsMoving = false;
    m_TargetingCooldown = m_DeathCooldown = 0;
    m_NormalSpeedMultiplier = m_MoveSpeedMultiplier = 1;
    m_MoveRequest.reset();
    m_Bars.ShowHealthAt(nullptr);
    m_LastKillingAttributeId = {};
    ForgetAttacker();
    m_HasDefense = GetCurrentDefense() > 0;
    m_DistanceToAttack = m_EnemySetting->DistanceToAttack;
    m_DistanceToLostShield = m_EnemySetting->DistanceToLostShield;
    UpdateDestinationToAttack();

    object().setActive(true);
    if (m_Visual)
        m_Visual->setActive(true);
    if (m_AgentHitEffect)
        m_AgentHitEffect->Spawn();
    m_Effects.Spawn(m_EnemySetting->ParticleSpawnedId, GetPosition(), object().rotation());
    m_Effects.Feel(m_EnemySetting->OnSpawnFeelActionId);
    m_StartsNextFrame = true;
}

// Second half of the spawn, run by the first OnUpdate after it. The flag is cleared first, so it
// happens once for each life.
void EnemyBase::BeginStates()
{
    m_StartsNextFrame = false;
    SetCollidersActive(true);
    m_BodyRadius = FindBodyRadius();
    if (Corvane::AnimatorController* animator = AnimatorController()) {
        const std::pair<EnemyAnimatorSpeedMultiplier, const EnemyAnimation*> speeds[]
            = {{EnemyAnimatorSpeedMultiplier::Idle, &m_EnemySetting->IdleAnimation},
                {EnemyAnimatorSpeedMultiplier::Walk, &m_EnemySetting->WalkAnimation},
                {EnemyAnimatorSpeedMultiplier::Charge, &m_EnemySetting->ChargeAnimation},
                {EnemyAnimatorSpeedMultiplier::Attack, &m_EnemySetting->AttackAnimation},
                {EnemyAnimatorSpeedMultiplier::Death, &m_EnemySetting->DeathAnimation}};
        for (const auto& [kind, animation] : speeds)
            animator->SetBaseSpeed(kind, animation->Speed);
        animator->SetSpeedMultiplier(1);
        // A random offset keeps enemies that come together from walking in step. It is drawn from
        // visualRandom, apart from the sharedRandom that sets their speed.
        animator->SetWalkOffset(static_cast<float>(eng::visualRandom().share()));
    }
    m_States.Start();
}

void EnemyBase::OnUpdate(float time)
{
    if (m_AgentHitEffect)
        m_AgentHitEffect->OnUpdate(time);
    // A dead enemy only runs out its timer: its buffs, abilities and states get no more updates.
    // With a delay of 0 it is gone at its next update.
    if (m_SpawnState == SpawnState::Dead) {
        OnUpdateDead(time);
        m_DespawnTimer -= time;
        if (m_DespawnTimer <= 0)
            Despawn();
        return;
    }
    if (m_StartsNextFrame)
        BeginStates();
    m_AttackActionAgent.OnUpdate(time, m_MoveSpeedMultiplier);
    // Both cooldowns run in plain time and may fall below 0. The abilities below get time scaled
    // by the speed multiplier, so at 0.5 they run at half speed, and at 0 they stand still.
    m_TargetingCooldown -= time;
    m_DeathCooldown -= time;
    for (IEnemyAbility* ability : m_Abilities)
        ability->OnUpdate(m_MoveSpeedMultiplier * time);
    m_States.Update(time);
    // Only InCache leaves here. One that has turned Dead in this same update still gets
    // OnUpdateInternal once, so a subclass must have cleared its own timers by then.
    if (m_SpawnState == SpawnState::InCache)
        return; // it has ended itself
    if (!m_BuffParticles.IsEmpty())
        m_BuffParticles.MoveTo(
            m_BuffParticlePosAndScale ? m_BuffParticlePosAndScale->position() : GetPosition() + m_Aside);
    OnUpdateInternal(time);
}

// Sets only the state and the timer. It neither reports a death nor turns off the colliders;
// OnDead does both itself.
void EnemyBase::DespawnDelayed(float seconds)
{
    m_SpawnState = SpawnState::Dead;
    m_DespawnTimer = seconds;
}

void EnemyBase::Despawn()
{
    // Keeps the same instance from being returned to its owner twice.
    if (m_SpawnState == SpawnState::InCache)
        return;
    m_States.Finish();
    if (m_Visual)
        m_Visual->setActive(false);
    SetCollidersActive(false);
    m_BuffParticles.Stop();
    m_Bars.Hide();
    m_EnemyBuffBehaviour.OnDespawn();
    m_AttackActionAgent.Rest();
    m_TrapsInWay.clear();
    FakeTarget = nullptr;
    // All is at rest and the state is set before ReturnAgent, so the owner never gets back an
    // instance that still counts as alive.
    m_SpawnState = SpawnState::InCache;
    m_AgentOwner->ReturnAgent(*this);
}

// Ends the buffs and what is seen of them, then goes back to the normal speed multiplier. The life
// goes on, and health and shield aren't set here.
void EnemyBase::ResetBuffStateForRevive()
{
    m_BuffParticles.Stop();
    m_EnemyBuffBehaviour.OnDespawn();
    m_AttackActionAgent.GetBuffAgent().Reset();
    SetMoveSpeedMultiplier({});
}

// --- its figures

float EnemyBase::AttributePower(const AttributeSettingId& attribute) const
{
    return static_cast<float>(m_AttackActionAgent.GetAgentAttributePower(attribute));
}

float EnemyBase::ItemPower(const AttackActionSettingId& action, const AttributeSettingId& figure) const
{
    return static_cast<float>(m_AttackActionAgent.GetItemAttributePower(action, figure));
}

float EnemyBase::CooldownPower() const
{
    return AttributePower(m_GameplayCommonSetting->CooldownAttributeId);
}

int64_t EnemyBase::GetCurrentHealth() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceValue(Common().HealthResourceGroupId);
}

int64_t EnemyBase::GetMaxHealth() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceMaxValue(Common().HealthResourceGroupId);
}

int64_t EnemyBase::GetCurrentDefense() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceValue(Common().DefenseResourceGroupId);
}

int64_t EnemyBase::GetMaxDefense() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceMaxValue(Common().DefenseResourceGroupId);
}

bool EnemyBase::CanBeHealed() const
{
    const int64_t health = GetCurrentHealth();
    // A shield comes before health: at 50 of 100 health this is true with defense 0 and false with
    // defense 1.
    return !IsDeadOrInCache() && health > 0 && health < GetMaxHealth() && GetCurrentDefense() == 0;
}

bool EnemyBase::CanDefenseBeRecharged() const
{
    const int64_t defense = GetCurrentDefense();
    // Mends only what is left of a shield: at a maximum of 40, 1 to 39 qualify, while 0 and 40
    // don't.
    return !IsDeadOrInCache() && m_HasDefense && defense > 0 && defense < GetMaxDefense();
}

// --- moving

void EnemyBase::OnMove(float time)
{
    const float step = m_MoveSpeedMultiplier * time * m_MovementSpeed;
    object().setPosition(GetPosition() + object().forward() * step);
    m_IsMoving = true;
}

Vec3 EnemyBase::GetVelocity() const
{
    // Leaves out m_MoveSpeedMultiplier: an enemy of speed 2 slowed to half still reports 2.
    return m_IsMoving ? object().forward() * m_MovementSpeed : Vec3(0);
}

void EnemyBase::MoveToPosition(Vec3 position)
{
    object().setPosition(position);
    UpdateDestinationToAttack();
}

bool EnemyBase::ApplyMoveRequest()
{
    if (!m_MoveRequest)
        return false;
    // The request is emptied before the move is made, so each is carried out once.
    MoveToPosition(std::exchange(m_MoveRequest, {})->To);
    return true;
}

Vec3 EnemyBase::EndOfMove(Vec3 to) const
{
    Vec3 place = m_FieldDescription->ClampMove(GetPosition(), to);
    // Stops a push 1 unit before the destination, but doesn't move back one that already stands
    // nearer. With the destination at 0 and a clamped z of -3, it ends at 1 when it comes from 5,
    // and at 0.4 when it comes from 0.4.
    place.z = std::max(place.z, std::min(GetPosition().z, m_DestinationZ + NearestToWall));
    return place;
}

void EnemyBase::UpdateDestinationToAttack()
{
    m_DestinationZ = m_WallDefendedBase->DestinationForEnemies().z;
}

bool EnemyBase::IsInDistanceToAttack() const
{
    // Only z counts, not the place across the field. With the destination at 0 and a distance of
    // 1.5 it holds from z 1.5 downwards.
    return m_DistanceToAttack >= GetPosition().z - m_DestinationZ;
}

bool EnemyBase::IsInDistanceToLostShield() const
{
    return m_HasDefense && m_DistanceToLostShield >= GetPosition().z - m_DestinationZ;
}

Vec3 EnemyBase::ClampPositionToWall(Vec3 position, float wallZ) const
{
    // One that is too near is put just inside its attack distance; the 0.01 keeps rounding from
    // leaving it outside. With the wall at 0 and a distance of 1, z 0.5 becomes 0.99, while a
    // distance of 10 sends it back to 9.99.
    if (position.z - wallZ < NearestToWall)
        position.z = wallZ + m_DistanceToAttack - 0.01f;
    return position;
}

void EnemyBase::WallMoved(Vec3 wallPosition)
{
    // Called even if the place stays the same, because MoveToPosition also refreshes
    // m_DestinationZ.
    MoveToPosition(ClampPositionToWall(GetPosition(), wallPosition.z));
}

Vec3 EnemyBase::TeleportToWall(float distance)
{
    const Vec3 position = ClampPositionToWall(
        GetPosition() - Vec3(0, 0, distance), m_WallDefendedBase->DestinationForEnemies().z);
    MoveAgent(position);
    return position;
}

void EnemyBase::StepAside(Vec3 aside)
{
    m_Aside = aside;
    // Shifts what is seen, not the position that moving and distances use. The offset comes in
    // world units and is turned into local ones: at scale 2 a length of 1 becomes 0.5.
    const Vec3 place = object().directionToLocal(aside) / object().scale();
    if (m_Visual)
        m_Visual->setLocalPosition(place);
    m_Bars.StepAside(place);
}

/// Of what one sees: it can be hit a little beside that.
float EnemyBase::FindBodyRadius() const
{
    constexpr float Body = 0.85f, Far = 100;
    if (m_HitColliders.empty())
        return 0;
    const eng::Collider& collider = *m_HitColliders.front();
    const Vec3 centre = collider.boundsCentre();
    // The point closest to a spot 100 units to the right is the right edge of the collider. An
    // edge 1 unit from the centre gives a radius of 0.85.
    return (collider.closestPoint(centre + Vec3(Far, 0, 0)).x - centre.x) * Body;
}

void EnemyBase::SetMoveSpeedMultiplier(std::optional<float> multiplier)
{
    // No value brings back m_NormalSpeedMultiplier.
    m_MoveSpeedMultiplier = multiplier.value_or(m_NormalSpeedMultiplier);
    if (m_AnimatorController)
        m_AnimatorController->SetSpeedMultiplier(m_MoveSpeedMultiplier);
}

// --- attacking

void EnemyBase::Attack()
{
    AttackPlayerDefendedBase();
}

void EnemyBase::AttackPlayerDefendedBase(float damageMultiplier)
{
    AttackActionInfo* attack
        = m_AttackActionAgent.CreateAttackInfo(m_EnemySetting->AttackActionId, damageMultiplier);
    if (!attack)
        return;
    const Vec3 hitPoint = GetPosition() + object().forward() * m_DistanceToAttack;
    m_WallDefendedBase->TakeDamage(*attack, hitPoint, WallDefendedBase::HitKind::Melee);
    // Taken out before the attack info is returned, since attack must not be used after that but
    // its setting is needed for the effects.
    const ProjectileAttackActionSetting& setting = *attack->Action;
    m_AttackActionAgent.ReturnAttackInfo(*attack);
    m_Effects.Spawn(setting.HitEnvironment, m_AttackPoint ? m_AttackPoint->position() : hitPoint);
    m_Effects.Feel(setting.HitFeelActionId);
    m_Effects.Play(setting.HitSound, hitPoint);
}

EnemyBase::Fellows EnemyBase::FindFellows(float radius) const
{
    constexpr Vec3 Height(0, 5, 0); // flyers too
    std::array<eng::Collider*, 64> colliders;
    // It takes in at most 64 colliders, its own among them, so in a dense crowd some fellows may
    // be left out.
    const int found = eng::Colliders::current().overlapCapsule(GetPosition() - Height, GetPosition() + Height,
        radius, Common().TargetingLayers.m_EnemyTargetingLayer, colliders);
    Fellows fellows;
    for (const eng::Collider* collider : std::span(colliders).first(static_cast<size_t>(found))) {
        auto* enemy = eng::as<EnemyBase>(collider->owner());
        if (enemy && enemy != this && !enemy->IsDeadOrInCache())
            fellows.Found[fellows.Count++] = enemy;
    }
    return fellows;
}

void EnemyBase::ActOn(EnemyBase& fellow, const AttackActionSettingId& action)
{
    AttackActionInfo* attack = m_AttackActionAgent.CreateAttackInfo(action);
    if (!attack)
        return;
    // Goes the same way as a hostile hit, so HitBy leaves a fellow unchanged that is dead or in
    // the cache. The effect is shown whatever HitBy answers.
    fellow.HitBy(*attack);
    m_Effects.Spawn(attack->Action->HitEnemy, fellow.GetPosition());
    m_AttackActionAgent.ReturnAttackInfo(*attack);
}

void EnemyBase::BeginAttackTrap(UnitBase& trap)
{
    m_TrapsInWay.emplace_back(&trap);
}

void EnemyBase::ClearTrapToAttack(const UnitBase& trap)
{
    std::erase(m_TrapsInWay, &trap);
}

UnitBase* EnemyBase::TrapToAttack() const
{
    // Goes from the back, so the trap met last is chosen. Unfit ones are passed over but stay in
    // the list: with A, B and a broken C, the answer is B.
    for (size_t i = m_TrapsInWay.size(); i-- > 0;)
        if (UnitBase* trap = m_TrapsInWay[i].get(); trap && trap->IsActive() && trap->GetCurrentHealth() > 0)
            return trap;
    return nullptr;
}

void EnemyBase::AttackTrap()
{
    // Asked again at the blow itself, since the trap may have gone by then; in that case nothing
    // is struck.
    UnitBase* trap = TrapToAttack();
    if (!trap)
        return;
    AttackActionInfo* attack = m_AttackActionAgent.CreateAttackInfo(m_EnemySetting->AttackActionId);
    if (!attack)
        return;
    trap->TakeDamage(*attack, trap->GetPosition());
    m_AttackActionAgent.ReturnAttackInfo(*attack);
}

// --- being attacked

bool EnemyBase::HitBy(AttackActionInfo& attack)
{
    if (IsDeadOrInCache())
        return false;
    // Stored before the damage is applied, because OnDead later hands both to AgentDied to tell
    // which attack killed.
    m_LastAttackActionGroupId = attack.ActionGroupId;
    m_LastAttackManual = attack.IsManualAttack;
    try {
        const bool successful = m_AttackActionAgent.ApplyDamage(attack);
        OnHit(successful);
        return successful;
    } catch (...) { // its fault, not that of the shot
        eng::reportFailure(std::current_exception(), this);
        // Takes out just this enemy at its next update and sends no AgentDied, so it isn't
        // reported as a death.
        DespawnDelayed(0);
        return false;
    }
}

void EnemyBase::DamageReceived(const ResourceDamage& damage)
{
    if (IsDeadOrInCache())
        return;
    const int64_t hit = damage.GetFinalDamage();
    if (damage.Owner)
        m_AgentOwner->AgentDamage(damage.Owner->GetOwnerGuid(), damage.Action, damage.Change, hit);
    if (m_AgentHitEffect)
        m_AgentHitEffect->OnHit();
    // Remembered before LostDefense clears it, so the hit that breaks the shield is still shown as
    // one on the shield.
    const bool hitsShield = m_HasDefense;
    if (m_HasDefense && GetCurrentDefense() < 1)
        LostDefense();
    else
        ShowBars();
    const int64_t lost = hit < 0 ? damage.Change : hit; // nobody loses more than he had
    m_Effects.ShowDamage(m_SpawnIndex, GetBodyCentre(), lost, damage.IsCritical,
        hitsShield ? m_ShieldHitFlyOver : FlyOverSettingId());
    if (GetCurrentHealth() > 0) {
        OnDamageReceived();
        return;
    }
    // Only a mark: OnDead isn't called from here. The attribute is kept so that OnDead can choose
    // the effects of its element.
    m_ShouldBeDead = true;
    m_LastKillingAttributeId = damage.Attribute ? damage.Attribute->GetGuid() : eng::Guid();
}

void EnemyBase::ShowBars()
{
    if (m_HasDefense)
        m_Bars.ShowDefense({GetCurrentDefense(), GetMaxDefense()});
    else
        m_Bars.ShowHealth({GetCurrentHealth(), GetMaxHealth()});
}

void EnemyBase::RegisterHealthBar(IEnemyHealth* bar)
{
    m_Bars.ShowHealthAt(bar);
    if (bar && !IsDeadOrInCache())
        m_Bars.ShowHealth({GetCurrentHealth(), GetMaxHealth()});
}

void EnemyBase::LostDefense()
{
    if (!m_HasDefense)
        return;
    // When the shield is dropped by distance there may be some defense left, and this takes it
    // away.
    m_AttackActionAgent.GetAttributeAgent().SetResourceValue(Common().DefenseResourceGroupId, 0);
    m_Bars.HideDefense();
    // Overrides run while m_HasDefense is still true but the defense is already 0.
    OnLostDefense();
    m_HasDefense = false;
}

void EnemyBase::OnShieldLostByDistance()
{
    LostDefense();
    // From here on it walks at the attack speed instead of the one drawn in Spawn.
    m_MovementSpeed = m_AttackSpeed;
}

void EnemyBase::SetTargetCooldown()
{
    m_TargetingCooldown = m_GameplayCommonSetting->TargetingCooldownHandicap.x;
}

bool EnemyBase::WillBeDeadAfterAttack(const AttackActionInfo& attack) const
{
    // The sum expects damage as a negative power: health 30 and -30 give 0, which counts as dead.
    return IsDeadOrInCache()
        || static_cast<double>(GetCurrentHealth()) + m_AttackActionAgent.GetDamagePower(attack) <= 0;
}

void EnemyBase::MarkAsDoomed()
{
    m_DeathCooldown = m_GameplayCommonSetting->DeathCooldownHandicap.x;
}

// --- dying

void EnemyBase::OnDead()
{
    const ElementSettingId element = Common().GetElementByAttackAttrId(m_LastKillingAttributeId);
    const auto& effects = m_EnemySetting->DeathEffectsByElement;
    const auto effect = std::ranges::find(effects, element, &DeathEffectSetup::ElementId);
    // When this is true, effect may be the end of the list, so each use below tests it before
    // reading from effect.
    const bool isPlain = element.IsEmpty() || effect == effects.end();
    Play(m_EnemySetting->DeathAnimation,
        isPlain ? ValueHolder::RandomVariant(m_EnemySetting->DeathVariants)
                : ValueHolder::RandomVariant(effect->AnimVariants, effect->AnimElementId));
    SpawnAt(isPlain ? m_EnemySetting->ParticleDeadId : effect->ParticleId, m_DeadParticlePosAndScale.get(),
        GetBodyCentre());
    // The action and its delay are chosen together: an element's effect without an action of its
    // own takes both from the setting.
    const bool feelsPlain = isPlain || effect->FeelActionId.IsEmpty();
    m_Effects.Feel(feelsPlain ? m_EnemySetting->OnDeathFeelActionId : effect->FeelActionId,
        {.StartDelay = feelsPlain ? m_EnemySetting->OnDeathFeelActionDelay : effect->FeelActionStartDelay});

    SetCollidersActive(false);
    m_BuffParticles.Stop();
    m_MoveSpeedMultiplier = 1;
    m_Bars.Hide();
    float seconds = m_DeadAnimationTime;
    if (m_AgentHitEffect) {
        // The body stays for the longer of the two: an animation of 1 second and a request for 2.5
        // make 2.5.
        seconds = std::max(seconds, m_AgentHitEffect->GetDeadRequestedTime());
        m_AgentHitEffect->OnDead();
    }
    // The state turns Dead before the owner is told, so whatever AgentDied sets off finds it dead
    // already.
    DespawnDelayed(seconds);
    if (ShouldRegisterDeath)
        m_AgentOwner->AgentDied(*this, m_LastAttackActionGroupId, m_LastAttackManual);
}

// Reports a death with group 0 and not as manual, so the last attack that hit gets no credit.
// Ending the life is left to the caller.
void EnemyBase::RegisterSelfKill()
{
    if (ShouldRegisterDeath)
        m_AgentOwner->AgentDied(*this, 0, false);
}

void EnemyBase::SetCollidersActive(bool enable)
{
    for (const eng::Handle<eng::Collider>& collider : m_HitColliders)
        collider->setEnabled(enable);
}

// --- effects

void EnemyBase::Play(
    const EnemyAnimation& animation, const ValueHolder& values, AnimatorController::IfPlaying ifPlaying)
{
    if (m_AnimatorController)
        m_AnimatorController->Play(animation.Animation, values, ifPlaying);
}

Particle* EnemyBase::SpawnAt(
    const ParticleSettingId& particle, const eng::Object* posAndScale, Vec3 otherwise) const
{
    // A marker object gives both place and size, the latter from its x scale alone; without one
    // the size is 1.
    return m_Effects.Spawn(particle, posAndScale ? posAndScale->position() : otherwise, object().rotation(),
        posAndScale ? posAndScale->localScale().x : 1);
}

Vec3 EnemyBase::GetBodyCentre() const
{
    // StepAside doesn't move the colliders, so its offset is added here to match what is seen.
    return m_Aside + (m_HitColliders.empty() ? GetPosition() : m_HitColliders.front()->boundsCentre());
}

void EnemyBase::SetBuffParticles(const ParticleSettingId& particle, bool activate)
{
    if (!activate)
        m_BuffParticles.Release(particle);
    else if (m_BuffParticles.Use(particle))
        m_BuffParticles.Set(SpawnAt(particle, m_BuffParticlePosAndScale.get(), GetPosition()));
}

void EnemyBase::HinderedBy(const eng::Guid& owner, const eng::Guid& cause) const
{
    m_AgentOwner->EnemyHindered(owner, cause);
}

void EnemyBase::ShowDeed(EnemyDeed deed, Vec3 position) const
{
    // Goes on after a match, so a deed listed twice shows both effects.
    for (const DeedEffect& effect : m_EnemySetting->DeedEffects) {
        if (effect.Deed != deed)
            continue;
        m_Effects.Spawn(effect.ParticleId, position, object().rotation());
        m_Effects.Play(effect.SoundId, position);
    }
}

} // namespace Corvane
