/*
 * Turns the buffs that act on an enemy into pushes, a lower speed, particles and a tint. Running
 * buffs are kept in lists by kind, but at most one slow and one freeze are in force. A freeze
 * outranks a slow, and one that comes during a push waits for KnockbackEnd. A push is only stored
 * here until the enemy's state takes it. Buff events are ignored once the enemy is dead or in its
 * pool, so OnDespawn has to clear what they left.
 */
#include "battle/agents/enemies/EnemyBuffBehaviour.h"

#include "abilities/buffs/BuffSetting.h"
#include "battle/agents/enemies/AgentHitEffect.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/effects/ParticleSetting.h"

namespace Corvane {

namespace {

constexpr float NextKnockback = 0.9f;

/// False when it was in the list already.
bool AddOnce(std::vector<const BuffSetting*>& list, const BuffSetting& buff)
{
    if (std::find(list.begin(), list.end(), &buff) != list.end())
        return false;
    list.push_back(&buff);
    return true;
}

} // namespace

void EnemyBuffBehaviour::StartBuffAction(
    const BuffSetting& buff, float actionPower, const AttackMetaData& attack)
{
    if (m_EnemyBase.IsDeadOrInCache())
        return;
    m_EnemyBase.HinderedBy(attack.Owner, buff.GetGuid());
    switch (buff.m_ActionType) {
    case BuffActionType::None:
        if (AddOnce(m_ActiveParticleBuffs, buff))
            Show(&buff, true);
        break;
    case BuffActionType::KnockBack:
        // A new step replaces one that was not taken yet; they do not add up. With a power of 2,
        // the first three pushes are 2, 1.8 and 1.62 times the direction, and only OnDespawn
        // restores the full share.
        m_KnockbackStep = attack.Direction * (actionPower * m_KnockbackShare);
        m_KnockbackShare *= NextKnockback;
        break;
    case BuffActionType::SlowDown:
        AddOnce(m_ActiveSlowDownBuffs, buff);
        if (m_SlowDown || m_Freeze) // by design: who is slowed while frozen walks on at full speed
            break;
        m_SlowDown = &buff;
        // The power is the part of the speed that is lost: 0.3 leaves 0.7, and 1 or more leaves 0.
        // It is stored because the end of a freeze needs it again.
        m_SlowDownMultiplier = std::clamp(1 - actionPower, 0.f, 1.f);
        m_EnemyBase.SetMoveSpeedMultiplier(m_SlowDownMultiplier);
        Show(&buff, true);
        break;
    case BuffActionType::Freeze:
    case BuffActionType::Stun:
    case BuffActionType::Root:
        AddOnce(m_ActiveFreezeBuffs, buff);
        // Later freezes only prolong the first through the list; its particles and tint stay.
        if (m_Freeze || m_QueuedFreeze)
            break;
        if (m_ProcessingKnockback)
            m_QueuedFreeze = &buff;
        else
            Freeze(buff);
        break;
    case BuffActionType::HitParticle:
        break;
    }
}

void EnemyBuffBehaviour::Freeze(const BuffSetting& buff)
{
    m_Freeze = &buff;
    m_EnemyBase.SetMoveSpeedMultiplier(0.f);
    Show(&buff, true);
}

void EnemyBuffBehaviour::EndBuffAction(const BuffSetting& buff)
{
    if (m_EnemyBase.IsDeadOrInCache())
        return;
    switch (buff.m_ActionType) {
    case BuffActionType::None:
        if (std::erase(m_ActiveParticleBuffs, &buff))
            Show(&buff, false);
        break;
    case BuffActionType::SlowDown:
        std::erase(m_ActiveSlowDownBuffs, &buff);
        // The first slow keeps its strength until the last listed one ends, even if its own buff
        // ended before.
        if (!m_ActiveSlowDownBuffs.empty() || !m_SlowDown)
            break;
        if (!m_Freeze)
            m_EnemyBase.SetMoveSpeedMultiplier({});
        // The pointer is emptied before Show runs, because ShowTint reads it to choose the colour.
        Show(std::exchange(m_SlowDown, nullptr), false);
        break;
    case BuffActionType::Freeze:
    case BuffActionType::Stun:
    case BuffActionType::Root:
        std::erase(m_ActiveFreezeBuffs, &buff);
        if (!m_ActiveFreezeBuffs.empty())
            break;
        // A freeze still waiting for the end of a push must not begin once its buffs are over.
        m_QueuedFreeze = nullptr;
        if (!m_Freeze)
            break;
        m_EnemyBase.SetMoveSpeedMultiplier(m_SlowDown ? std::optional(m_SlowDownMultiplier) : std::nullopt);
        Show(std::exchange(m_Freeze, nullptr), false);
        break;
    case BuffActionType::KnockBack:
    case BuffActionType::HitParticle:
        break;
    }
}

void EnemyBuffBehaviour::HitBuffAction(const BuffSetting& buff)
{
    if (!m_EnemyBase.IsDeadOrInCache() && buff.m_ActionType == BuffActionType::HitParticle)
        Show(&buff, true);
}

void EnemyBuffBehaviour::KnockbackEnd()
{
    m_ProcessingKnockback = false;
    if (const BuffSetting* queued = std::exchange(m_QueuedFreeze, nullptr))
        Freeze(*queued);
}

void EnemyBuffBehaviour::Show(const BuffSetting* buff, bool isShown)
{
    if (buff->EffectId.IsValid(Report::Silent))
        m_EnemyBase.SetBuffParticles(buff->EffectId, isShown);
    ShowTint();
}

void EnemyBuffBehaviour::ShowTint() const
{
    const BuffSetting* seen = m_Freeze ? m_Freeze : m_SlowDown;
    if (AgentHitEffect* effect = m_EnemyBase.HitEffect())
        effect->SetTint(seen ? seen->Tint : eng::Colour(0, 0, 0, 0));
}

void EnemyBuffBehaviour::OnDespawn()
{
    m_ActiveFreezeBuffs.clear();
    m_ActiveSlowDownBuffs.clear();
    m_ActiveParticleBuffs.clear();
    m_KnockbackStep.reset();
    m_KnockbackShare = 1;
    m_ProcessingKnockback = false;
    m_QueuedFreeze = m_Freeze = m_SlowDown = nullptr;
    // Comes after the pointers are cleared, or the old tint would be chosen again.
    ShowTint();
}

} // namespace Corvane
