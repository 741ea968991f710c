#include "battle/agents/units/UnitBase.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/field/FieldDescription.h"
#include "core/ICrashService.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

namespace {

constexpr float NoTargetCooldownTime = 0.2f; // seconds until it looks again for somebody to attack
constexpr int CardsPerLevel = 4; // of heroes and weapons

} // namespace

// --- its lives

void UnitBase::Initialize(const UnitInventoryItem& card, IContext& context)
{
    m_UnitUid = card.ItemUID();
    m_UnitSetting = UnitSettingId(card.GetSettingsID().GetGuid()).operator->();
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
    BeginCooldown();
}

void UnitBase::ResetUnit()
{
    BeginCooldown();
}

void UnitBase::BeginCooldown()
{
    m_BlockCooldownTimer = m_NoTargetCooldownTimer = m_CooldownTimer = 0;
    m_NoTargetWait = false;
    m_AttackNumber = 0;
    m_CooldownTime = m_GameplayCommonSetting->HeroCooldownAfterSpawn;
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
        if (m_ReturnTimer > 0)
            m_IsReturnToCache = (m_ReturnTimer -= time) <= 0;
        return;
    }
    try {
        OnUpdateInternal(time);
        m_AttackActionAgent.OnUpdate(time);
        AdvanceCooldown(time);
    } catch (...) {
        if (!m_CrashService)
            throw;
        m_CrashService->LogException(std::current_exception(),
            ExceptionBehaviour::ThrowExceptionInEditorOthersJustSendLog,
            "AttackSequence: " + eng::className(*this), this);
    }
}

void UnitBase::AdvanceCooldown(float time)
{
    if (m_BlockCooldownTimer > 0) {
        m_BlockCooldownTimer -= time;
        if (m_BlockCooldownTimer > 0)
            return;
        m_CooldownTimer -= m_BlockCooldownTimer; // by design: the rest of the frame counts beside the frame
        m_BlockCooldownTimer = 0;
    }
    m_CooldownTimer += time;
    m_NoTargetCooldownTimer -= time;
    if (m_CooldownTimer <= m_CooldownTime || m_NoTargetCooldownTimer >= 0)
        return;
    const float overdue = m_CooldownTimer - m_CooldownTime
        - (m_NoTargetWait ? NoTargetCooldownTime : 0); // waiting is no flight
    m_NoTargetWait = !OnCooldown(std::max(overdue, 0.f));
    if (m_NoTargetWait) {
        m_CooldownTimer = m_CooldownTime;
        m_NoTargetCooldownTimer = NoTargetCooldownTime;
        return;
    }
    m_NoTargetCooldownTimer = 0;
    m_CooldownTimer -= m_CooldownTime;
    if (m_AttackNumber++ == 0)
        SetCooldownFromAttributes(Progress::Restart);
}

void UnitBase::SetCooldownFromAttributes(Progress progress)
{
    const float share = std::clamp(m_CooldownTimer / m_CooldownTime, 0.f, 1.f);
    m_CooldownTime = static_cast<float>(m_AttackActionAgent.GetAgentAttributePower(
        m_GameplayCommonSetting->GetCooldownAttrByElement(m_UnitSetting->m_ElementType)));
    if (progress == Progress::Keep)
        m_CooldownTimer = share * m_CooldownTime;
}

float UnitBase::ItemPower(const AttributeSettingId& figure) const
{
    return static_cast<float>(
        m_AttackActionAgent.GetItemAttributePower(m_UnitSetting->AttackActionId, figure));
}

void UnitBase::UpdateAttributes()
{
    const AttackActionItem* attack = m_AttackActionAgent.GetActionItem(m_UnitSetting->AttackActionId);
    if (!attack)
        return; // a trap that only stands there
    const AttackActionSetupAttributes& figures = attack->Figures;
    m_AttackRadiusMax = ItemPower(figures.AttackRadiusMaxAttributeId);
    m_ProjectileSpeed = ItemPower(figures.ProjectileSpeedAttributeId);
    m_HitInterval = ItemPower(figures.HitIntervalAttributeId);
    m_HitCount = m_AttackActionAgent.GetItemAttributeCount(*attack, figures.HitCountAttributeId);
    m_BounceCount = m_AttackActionAgent.GetItemAttributeCount(*attack, figures.BounceAttributeId);
}

void UnitBase::BonusesChanged(int itemCount)
{
    const bool isFighter = m_UnitSetting->m_CardType == UnitCardType::Hero
        || m_UnitSetting->m_CardType == UnitCardType::Weapon;
    if (m_Owner)
        m_Owner->UnitBonusChanged(*this, isFighter ? itemCount / CardsPerLevel + 1 : itemCount);
    if (m_AttackNumber > 0)
        SetCooldownFromAttributes(Progress::Keep);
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

void UnitBase::DamageReceived(const ResourceDamage&)
{
    if (m_Active && GetCurrentHealth() < 1)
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
