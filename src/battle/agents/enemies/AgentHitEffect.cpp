#include "battle/agents/enemies/AgentHitEffect.h"

#include "battle/GameplayCommonSetting.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

const GameplayCommonSetting& Common()
{
    return *SettingsManager::Get<GameplayCommonSetting>();
}

} // namespace

void AgentHitEffect::OnNewInstance()
{
    for (const eng::Handle<eng::SolidVisual>& renderer : m_Renderers)
        m_Materials.push_back(renderer->own());
    Spawn();
}

void AgentHitEffect::Spawn()
{
    m_HitTimeLeft = 0;
    m_DeadTime = -1;
    ShowHit(0);
    ShowDissolved(0);
}

void AgentHitEffect::OnHit()
{
    m_HitTimeLeft = Common().HitColorAnimationTime;
    ShowHit(1);
}

void AgentHitEffect::OnDead()
{
    if (!DissolveControlledByAnim)
        m_DeadTime = 0;
}

void AgentHitEffect::OnUpdate(float time)
{
    if (m_HitTimeLeft > 0) {
        m_HitTimeLeft = std::max(m_HitTimeLeft - time, 0.f);
        const float left = m_HitTimeLeft / Common().HitColorAnimationTime;
        ShowHit(left * left);
    }
    if (m_DeadTime >= 0) {
        m_DeadTime += time;
        if (m_DeadTime > DissolveDelay)
            ShowDissolved(std::min((m_DeadTime - DissolveDelay) / DissolveTime, 1.f));
    }
}

void AgentHitEffect::ShowHit(float strength)
{
    static const eng::PropertyId HitColor("_HitColor");
    eng::Colour colour = Common().HitColor;
    colour.a *= strength;
    for (const auto& material : m_Materials)
        material->setColour(HitColor, colour);
}

void AgentHitEffect::ShowDissolved(float share)
{
    static const eng::PropertyId DissolveAmount("_DissolveAmount");
    for (const auto& material : m_Materials)
        material->setNumber(DissolveAmount, share);
}

} // namespace Corvane
