/*
 * Takes a unit from Initialize through Spawn, OnUpdate and DeSpawn, and back to Spawn. While it is
 * active, each update runs the derived class, then the agent, then the cadence that calls
 * OnCooldown. Damage goes from TakeDamage to the agent and comes back by DamageReceived, which may
 * Kill. Once m_Active is false, OnUpdate only runs the timer towards the pool.
 */
#include "battle/agents/units/UnitBase.h"

#include "abilities/bonus/CardProgression.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/field/FieldDescription.h"
#include "core/ICrashService.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

// --- its lives

void UnitBase::Initialize(const UnitInventoryItem& card, IContext& context)
{
    m_UnitUid = card.ItemUID();
    // Spawn relies on the settings found here without a check, so Initialize must come first; the
    // crash service is tested before use.
    m_UnitSetting = &*UnitSettingId(card.GetSettingsID().GetGuid());
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_FieldDescription = context.Services().Require<FieldDescription>();
    m_CrashService = context.Services().Get<ICrashService>();
    m_Effects = BattleEffects(context);
    for (const eng::Handle<eng::Collider>& collider : m_HitColliders)
        collider->setOwner(this);
    m_AttackActionAgent.Initialize(context);
    m_AttackActionAgent.InitUnit(card);
    m_AttackActionAgent.GetAttributeAgent().RegisterDamageListener(*this);
}

void UnitBase::Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner)
{
    m_Owner = &owner;
    m_SpawnIndex = spawnIndex;
    m_Place = place;
    m_WallSpawnIndex = -1;
    m_Active = true;
    m_IsReturnToCache = false;
    m_ReturnTimer = 0;
    object().setPosition(place.Position);
    object().setRotation(place.Rotation);
    object().setActive(true);
    // Last, since UpdateAttributes is virtual: a derived one finds the place and the owner set.
    BeginCooldown();
}

void UnitBase::ResetUnit()
{
    BeginCooldown();
}

void UnitBase::BeginCooldown()
{
    m_Cadence.Begin(m_GameplayCommonSetting->HeroCooldownAfterSpawn);
    m_HasAttacked = false;
    // The figures are read from the agent, so it is reset first.
    m_AttackActionAgent.ResetAgent();
    UpdateAttributes();
}

void UnitBase::DeSpawn()
{
    m_AttackActionAgent.Rest();
    m_Active = m_IsReturnToCache = false;
    m_SpawnIndex = 0;
    m_WallSpawnIndex = -1;
}

// --- attacking

void UnitBase::OnUpdate(float time)
{
    if (!m_Active) {
        // With 0.5 seconds set and frames of 0.2, the third passes zero and sets the flag, which
        // then stays until DeSpawn or Spawn.
        if (m_ReturnTimer > 0)
            m_IsReturnToCache = (m_ReturnTimer -= time) <= 0;
        return;
    }
    try {
        // A Kill in here counts from the next frame: the agent and the cadence still run in this
        // one.
        OnUpdateInternal(time);
        m_AttackActionAgent.OnUpdate(time);
        const auto attack = [this](float overdue) { return OnCooldown(overdue); };
        // HeroCooldownAfterSpawn holds until Advance first returns true; then the unit's own
        // cooldown is set, once after each Spawn or ResetUnit.
        if (m_Cadence.Advance(time, attack, IsReady()) && !std::exchange(m_HasAttacked, true))
            m_Cadence.SetCooldown(CooldownPower());
    } catch (...) {
        if (!m_CrashService)
            throw;
        // The rest of this frame is dropped, and the unit tries again in the next.
        m_CrashService->LogException(
            std::current_exception(), "AttackSequence: " + eng::className(*this), this);
    }
}

float UnitBase::CooldownPower() const
{
    return static_cast<float>(m_AttackActionAgent.GetAgentAttributePower(
        m_GameplayCommonSetting->GetCooldownAttrByElement(m_UnitSetting->m_ElementType)));
}

void UnitBase::UpdateAttributes()
{
    m_Figures = m_AttackActionAgent.GetFigures(m_UnitSetting->AttackActionId);
}

void UnitBase::BonusesChanged(int itemCount)
{
    const bool isFighter = m_UnitSetting->m_CardType == UnitCardType::Hero
        || m_UnitSetting->m_CardType == UnitCardType::Weapon;
    if (m_Owner)
        m_Owner->UnitBonusChanged(*this, isFighter ? HeroUpgradeProgression::GetLevel(itemCount) : itemCount);
    // Before the first attack the wait after spawning stands; the new power is read when that
    // attack comes.
    if (m_HasAttacked)
        m_Cadence.SetCooldownInProgress(CooldownPower());
    UpdateAttributes();
    m_Effects.Spawn(m_UnitSetting->BonusChangedParticle, GetPosition(), object().rotation());
}

// --- being attacked

void UnitBase::TakeDamage(AttackActionInfo& attack, eng::Vec3)
{
    m_AttackActionAgent.ApplyDamage(attack);
}

bool UnitBase::OnHitBy(AttackActionInfo& attack)
{
    static_cast<void>(attack);
    return false;
}

void UnitBase::DamageReceived(const ResourceDamage& damage)
{
    if (!m_Active)
        return;
    // Called for the last blow too, before Kill.
    OnDamageReceived(damage);
    if (GetCurrentHealth() < 1)
        Kill();
}

int64_t UnitBase::GetCurrentHealth() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceValue(Common().HealthResourceGroupId);
}

int64_t UnitBase::GetMaxHealth() const
{
    return m_AttackActionAgent.GetAttributeAgent().GetResourceMaxValue(Common().HealthResourceGroupId);
}

void UnitBase::SetCollidersActive(bool enable)
{
    for (const eng::Handle<eng::Collider>& collider : m_HitColliders)
        collider->setEnabled(enable);
}

} // namespace Corvane
