/*
 * Runs the wall that the player defends: its health, its damage stages, what it deals back to
 * attackers, and its arms. Initialize builds the agent that holds the attributes; damage comes in
 * through TakeDamage, goes to that agent, and returns through DamageReceived, which flashes,
 * counts losses and passes the new health to the bonus, the ruin and the listeners. The body is
 * separate and may be exchanged during a run. Without an agent, before Initialize and after
 * DeInitialize, the health getters answer with the values of a whole wall.
 */
#include "battle/agents/wall/WallDefendedBase.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/wall/WallArms.h"
#include "battle/field/FieldDescription.h"
#include "engine/data/Random.h"

namespace Corvane {

using eng::Vec3;

// A valid sub group stands before the skin; without one the skin is the only group.
std::vector<eng::Guid> WallSetup::GetGroups() const
{
    if (SubGroup.IsValid())
        return {SubGroup.Id, SkinId};
    return {SkinId};
}

void WallSetup::Strengthen(AttributeAgent& wall) const
{
    wall.ConstructAttributes(Skills, GetOverride(), Level);
    // The health is registered after the constructed attributes, and Reset comes last so that it
    // covers both.
    if (!Health.Sid.IsEmpty())
        wall.RegisterAttribute(*Health.Sid, Health.V);
    wall.Reset();
}

/// Ignores the first hits of a run, and after each revival, if an attribute says so.
class WallDefendedBase::BaseAgentAttributes final : public AttributeAgent {
public:
    void SetFirstHitsDefense(int hits) { m_FirstHitsDefense = hits; }
    int FirstHitsDefense() const { return m_FirstHitsDefense; }

private:
    // Asking uses up a hit, so it must be asked once for each. With 2, the first call compares 2 <
    // 1 and leaves 1, the second compares 1 < 1 and leaves 0, and the third lets the damage
    // through.
    bool OnCanTakeDamage() override { return m_FirstHitsDefense <= 0 || m_FirstHitsDefense-- < 1; }
    int m_FirstHitsDefense = 0;
};

WallDefendedBase::WallDefendedBase() = default;
WallDefendedBase::~WallDefendedBase() = default;

void WallDefendedBase::Initialize(const WallSetup& setup, IContext& context)
{
    m_Context = &context;
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_FieldDescription = context.Services().Require<FieldDescription>();
    m_Effects = BattleEffects(context);

    m_AttackActionAgent = std::make_unique<GameAttackActionAgent>();
    GameAttackActionAgent& agent = *m_AttackActionAgent;
    agent.Initialize(context);
    auto attributes = std::make_unique<BaseAgentAttributes>();
    // The agent takes ownership below; this pointer is good just as long as the agent lives, and
    // DeInitialize clears it with him.
    m_BaseAgentAttributes = attributes.get();
    agent.Init({AttackOwner::Player, setup.Attributes, setup.GetGroups(), setup.SkinId, setup.GetOverride(),
        setup.Level, std::move(attributes)});
    setup.Strengthen(*m_BaseAgentAttributes);
    // Reads an attribute, so it has to follow Strengthen.
    ResetFirstHitsDefense();
    constexpr size_t Kinds = 32; // of enemies in a run, at most: none allocates while it goes on
    m_Losses.clear();
    m_Losses.reserve(Kinds);
    // DamageReceived uses m_DamageBonus, so no damage may arrive before the next line has made it.
    m_BaseAgentAttributes->RegisterDamageListener(*this);
    m_DamageBonus.emplace(setup.DamageBonus, setup.SkinId, agent, context.Service<AttributeSystemService>());
    m_Healing.emplace(setup.Healing, agent);

    // Read once for the whole run, while the chances to deal back are looked up at each hit.
    m_AttackCancelChance = static_cast<float>(agent.GetAgentAttributePower(setup.AttackCancelChance));
    m_OnWaveStartHealActionId = setup.WaveHeal;
    agent.InitAdditionalAttack(m_GameplayCommonSetting->CastleReviveAttack);
    agent.InitAdditionalAttack(m_OnWaveStartHealActionId, setup.GetOverride());

    m_DealBackBuffChance = setup.DealBackBuffChance;
    m_DealBackBuff = setup.DealBackBuff;
    m_Ruin.Begin(m_Body.get());
    HealthChanged.tell();
}

// Needs Initialize before it, for the context and the agent. Without a body there is no place for
// weapons, and just the feature is loaded.
eng::Task<> WallDefendedBase::TakeArms(WallArmsSetup arms)
{
    const eng::Handle<eng::Object> weapons = m_Body ? m_Body->m_WallWeaponDummy : nullptr;
    m_Arms = co_await WallArms::Load(std::move(arms), *m_Context, *m_AttackActionAgent, weapons,
        m_FieldDescription->GetCastleTargetingCenter());
}

const WallWeapon* WallDefendedBase::GetWeapon() const
{
    return m_Arms ? m_Arms->FirstWeapon() : nullptr;
}

void WallDefendedBase::SetBody(WallDefendedBaseData* body)
{
    const bool isNew = std::exchange(m_Body, body) != body;
    if (!body)
        return;
    // Whoever hits one of these colliders finds this wall as its owner. Done even for a body that
    // it already has.
    for (const eng::Handle<eng::Collider>& collider : body->m_Hits)
        collider->setOwner(this);
    // Before a run there is no health to show yet: Initialize starts the ruin with the body set
    // here.
    if (!isNew || !m_AttackActionAgent)
        return;
    m_Ruin.Begin(body); // in the middle of a run: as broken as the last one, and as well armed
    // How many stages this restores is ignored here: a new body is no healing, so StageHealed
    // stays silent.
    m_Ruin.SetHealth(GetHealthPercentage());
    if (m_Arms)
        m_Arms->MoveTo(body->m_WallWeaponDummy);
}

void WallDefendedBase::DeInitialize()
{
    // A second call does nothing.
    if (!m_AttackActionAgent)
        return;
    m_FlashTime = 0;
    m_Ruin.Flash({0, 0, 0, 1}); // by design: it stays broken, behind the result
    // The bonus, the healing and the arms were built with the agent, so they go before it.
    m_DamageBonus.reset();
    m_Healing.reset();
    m_Arms.reset();
    m_AttackActionAgent->DeInitialize();
    m_AttackActionAgent.reset();
    m_BaseAgentAttributes = nullptr;
}

void WallDefendedBase::OnUpdate(float time)
{
    m_AttackActionAgent->OnUpdate(time);
    // A destroyed wall neither heals nor shoots, but its agent, ruin and flash go on.
    if (!IsDestroyed()) {
        m_Healing->OnUpdate(time);
        if (m_Arms)
            m_Arms->OnUpdate(time);
    }
    m_Ruin.OnUpdate(m_Effects, *m_GameplayCommonSetting);
    FadeFlash(time);
}

void WallDefendedBase::FadeFlash(float time)
{
    if (m_FlashTime <= 0)
        return;
    m_FlashTime = std::max(m_FlashTime - time, 0.f);
    // Runs from 1 to 0, and its square fades fast at first: with half of the time left, a quarter
    // of the colour remains. The last step sets exactly 0, so nothing of the flash stays.
    const float left = m_FlashTime / m_GameplayCommonSetting->HitColorAnimationTime;
    m_Ruin.Flash(m_GameplayCommonSetting->HitColor * (left * left));
}

// --- being attacked

void WallDefendedBase::TakeDamage(AttackActionInfo& attack, Vec3 hitPoint, HitKind kind)
{
    // What hits a destroyed wall makes a sound there and changes nothing else.
    if (IsDestroyed())
        m_Effects.Play(m_GameplayCommonSetting->DefendedBaseDestroyedAudio, hitPoint);
    else
        ApplyDamagePlayer(attack, hitPoint, kind);
}

void WallDefendedBase::ApplyDamagePlayer(AttackActionInfo& attack, Vec3 hitPoint, HitKind kind)
{
    constexpr Vec3 EffectPlace(0, 0, -0.82f);
    // Shots can't be cancelled, and without a chance no random number is drawn. At a chance of
    // 0.25 a draw of 0.1 cancels the blow, one of 0.6 doesn't.
    const bool isCancelled = kind == HitKind::Melee && m_AttackCancelChance > 0
        && static_cast<double>(m_AttackCancelChance) > eng::sharedRandom().share();
    // A cancelled blow costs no health, yet the listeners are told, and the attacker still gets
    // his hit, his effect and what is dealt back.
    if (isCancelled)
        HealthChanged.tell();
    else
        m_AttackActionAgent->ApplyDamage(attack);
    attack.Tell(AttackMoment::Hit, {hitPoint, {0, 0, 1}, 0});
    DealBackDamage(attack);
    DealBackBuff(attack);
    m_Effects.Spawn(attack.Action->HitEnemy, EffectPlace);
    if (!attack.AttackOwner() || attack.AttackOwner()->OwnerType() == AttackOwner::Player)
        m_Effects.Play(attack.Action->HitSound, hitPoint); // enemies play it themselves
}

/// The attacker loses a share of its health, whatever its defence.
void WallDefendedBase::DealBackDamage(const AttackActionInfo& attack)
{
    GameAttackActionAgent* attacker = attack.AttackOwner();
    // Nobody to deal back to, or one of the player's own side.
    if (!attacker || attacker->OwnerType() == AttackOwner::Player)
        return;
    // The chance and the share belong to the kind of attack, found by its id, but their values
    // come from the wall's attributes.
    const AttackActionSetupAttributes& figures
        = m_GameplayCommonSetting->GetActionAttributes(AttackActionSettingId(attack.Action->GetGuid()));
    const double chance
        = m_AttackActionAgent->GetAgentAttributePower(figures.DealBackDamageChanceAttributeId);
    if (!RollChance(chance))
        return;
    const ResourceGroupId& health = m_GameplayCommonSetting->HealthResourceGroupId;
    const double share
        = m_AttackActionAgent->GetAgentAttributePower(figures.DealBackDamageMultiplierAttributeId);
    const auto most = static_cast<double>(attacker->GetAttributeAgent().GetResourceMaxValue(health));
    // The share is taken from the attacker's greatest health, not from what he has left: 0.1 of
    // 1000 costs him between 90 and 110.
    attacker->DirectResourceEffect(
        health, -share * most * eng::sharedRandom().range(0.9, 1.1), m_AttackActionAgent.get());
}

void WallDefendedBase::DealBackBuff(const AttackActionInfo& attack)
{
    GameAttackActionAgent* attacker = attack.AttackOwner();
    // The roll comes last, so it is made just when there is a buff and an enemy to get it.
    if (!m_DealBackBuff || !attacker || attacker->OwnerType() == AttackOwner::Player
        || !RollChance(m_AttackActionAgent->GetAgentAttributePower(m_DealBackBuffChance)))
        return;
    m_AttackActionAgent->Buff(*attacker, *m_DealBackBuff);
}

void WallDefendedBase::DamageReceived(const ResourceDamage& damage)
{
    // Losses are negative here. A change of -30 is counted and told as 30; healing skips this part
    // and goes straight to the new health.
    if (damage.GetFinalDamage() < 0) {
        m_FlashTime = m_GameplayCommonSetting->HitColorAnimationTime;
        if (damage.Owner)
            CountLoss(damage.Owner->GetOwnerGuid(), -damage.Change);
        HealthLost.tell(-damage.Change);
    }
    OnHealthChanged();
}

void WallDefendedBase::CountLoss(const eng::Guid& enemy, int64_t health)
{
    // A plain search will do, as there is one entry for each kind of enemy and not for each enemy.
    const auto known = std::ranges::find(m_Losses, enemy, &std::pair<eng::Guid, int64_t>::first);
    if (known != m_Losses.end())
        known->second += health;
    else
        m_Losses.emplace_back(enemy, health);
}

EnemySettingId WallDefendedBase::GetWorstEnemy() const
{
    // Of equal losses the first entry wins. Without losses the answer is an empty id.
    const auto worst = std::ranges::max_element(m_Losses, {}, &std::pair<eng::Guid, int64_t>::second);
    return worst == m_Losses.end() ? EnemySettingId() : EnemySettingId(worst->first);
}

void WallDefendedBase::OnHealthChanged()
{
    m_DamageBonus->UpdateHealth(GetCurrentHealth(), GetMaxHealth());
    // SetHealth returns how many stages have been restored, and listeners hear of each: a heal
    // across two stages tells them twice.
    for (int restored = m_Ruin.SetHealth(GetHealthPercentage()); restored > 0; --restored)
        StageHealed.tell(DestinationForEnemies());
    HealthChanged.tell();
}

void WallDefendedBase::Kill()
{
    constexpr double MoreThanAnyWall = 1e12;
    // Otherwise hits that the wall may still ignore could swallow the blow.
    m_BaseAgentAttributes->SetFirstHitsDefense(0);
    m_AttackActionAgent->DirectResourceEffect(
        m_GameplayCommonSetting->HealthResourceGroupId, -MoreThanAnyWall);
}

// --- being healed

void WallDefendedBase::OnWaveSpawned()
{
    if (!CanBeHealed())
        return;
    // There may be no such heal. What was created is given back to the agent once it has been
    // applied.
    if (AttackActionInfo* heal = m_AttackActionAgent->CreateAttackInfo(m_OnWaveStartHealActionId)) {
        // The heal takes the same way as an attack. As a shot it can't be cancelled by the chance
        // meant for melee blows.
        ApplyDamagePlayer(*heal, object().position(), HitKind::Shot);
        m_AttackActionAgent->ReturnAttackInfo(*heal);
    }
}

void WallDefendedBase::ResetFirstHitsDefense()
{
    // Attribute powers are fractional numbers, hits are whole ones, so it rounds to the nearest.
    m_BaseAgentAttributes->SetFirstHitsDefense(eng::nearestInt(
        m_AttackActionAgent->GetAgentAttributePower(m_GameplayCommonSetting->AgentFirstHitsDefenseAttr)));
}

void WallDefendedBase::Revive()
{
    ResetFirstHitsDefense();
    m_AttackActionAgent->ResetAgent();
    const AttackActionSettingId& attack = m_GameplayCommonSetting->CastleReviveAttack;
    // Without a revive attack the wall just gets its resources and ignored hits reset.
    if (!m_AttackActionAgent->GetActionItem(attack))
        return;
    AttackData data;
    data.WantedTargetingPosition = data.FirePosition = m_FieldDescription->GetCastleTargetingCenter();
    m_AttackActionAgent->Attacks().Attack(attack, data, m_EmptyAttackUnit);
}

// --- what is left of it

int64_t WallDefendedBase::Resource(const ResourceGroupId& id) const
{
    return m_AttackActionAgent->GetAttributeAgent().GetResourceValue(id);
}

int64_t WallDefendedBase::GetCurrentHealth() const
{
    // Without an agent both this and the greatest health are 1, which makes a share of 1: a whole
    // wall.
    return m_AttackActionAgent ? Resource(m_GameplayCommonSetting->HealthResourceGroupId) : 1;
}

int64_t WallDefendedBase::GetMaxHealth() const
{
    return m_AttackActionAgent ? m_AttackActionAgent->GetAttributeAgent().GetResourceMaxValue(
                                     m_GameplayCommonSetting->HealthResourceGroupId)
                               : 1;
}

int64_t WallDefendedBase::GetCurrentDefense() const
{
    return m_AttackActionAgent ? Resource(m_GameplayCommonSetting->DefenseResourceGroupId) : 0;
}

float WallDefendedBase::GetHealthPercentage() const
{
    const int64_t most = GetMaxHealth();
    // A greatest health of 0 gives 0 instead of a division by it.
    return most > 0 ? static_cast<float>(GetCurrentHealth()) / static_cast<float>(most) : 0;
}

int WallDefendedBase::GetFirstHitsDefense() const
{
    return m_BaseAgentAttributes ? m_BaseAgentAttributes->FirstHitsDefense() : 0;
}

bool WallDefendedBase::CanBeHealed() const
{
    const int64_t health = GetCurrentHealth();
    // A fallen wall has to be revived, not healed; a full one needs nothing, and as long as
    // defence is left there is no healing either.
    return health >= 1 && health < GetMaxHealth() && GetCurrentDefense() == 0;
}

Vec3 WallDefendedBase::DestinationForEnemies() const
{
    // Without a body, or a collider for it, enemies go to the place of the wall's own object.
    return m_Body && m_Body->m_EnemyDestinationCollider ? m_Body->m_EnemyDestinationCollider->position()
                                                        : object().position();
}

} // namespace Corvane
