/*
 * Drives the hit flash, tint and dissolving of one body by writing to its materials and scales.
 * OnNewInstance has to come first, and once: it sets the settings that drawing reads and fills the
 * scales, which are matched to the renderers by index. Later events set timers and goals, and
 * OnUpdate moves these on with the time passed.
 */
#include "battle/agents/enemies/AgentHitEffect.h"

#include "battle/GameplayCommonSetting.h"

namespace Corvane {

void AgentHitEffect::OnNewInstance(const GameplayCommonSetting& common)
{
    m_Common = &common;
    for (const eng::Handle<eng::SolidVisual>& renderer : m_Renderers) {
        m_Materials.push_back(renderer->own());
        m_Scales.push_back(renderer->object().localScale());
    }
    Spawn();
}

void AgentHitEffect::Spawn()
{
    m_HitTimeLeft = m_TintShare = 0;
    m_HasTint = false;
    m_DeadTime = -1;
    // With the hit timer at zero this restores full size and clears the colour; OnUpdate doesn't
    // redraw a body at rest.
    ShowHit();
    ShowDissolved(0);
}

void AgentHitEffect::OnHit()
{
    m_HitTimeLeft = m_Common->HitColorAnimationTime;
    ShowHit();
}

void AgentHitEffect::SetTint(eng::Colour colour)
{
    m_HasTint = colour.a > 0;
    if (m_HasTint)
        m_Tint = colour;
}

void AgentHitEffect::OnDead()
{
    if (!DissolveControlledByAnim)
        m_DeadTime = 0;
}

void AgentHitEffect::OnUpdate(float time)
{
    constexpr float TintSeconds = 0.3f;
    const float tint = std::clamp(m_TintShare + (m_HasTint ? time : -time) / TintSeconds, 0.f, 1.f);
    // The timer is tested before it is lowered, so the update that reaches 0 still redraws and
    // brings back the full size.
    if (m_HitTimeLeft > 0 || tint != m_TintShare) {
        m_HitTimeLeft = std::max(m_HitTimeLeft - time, 0.f);
        m_TintShare = tint;
        ShowHit();
    }
    if (m_DeadTime >= 0) {
        m_DeadTime += time;
        // With a delay of 0.6 and a time of 0.8, a body is half dissolved 1 second after its
        // death.
        if (m_DeadTime > DissolveDelay)
            ShowDissolved(std::min((m_DeadTime - DissolveDelay) / DissolveTime, 1.f));
    }
}

void AgentHitEffect::ShowHit()
{
    constexpr eng::Vec3 Ducking(0.07f, -0.16f, 0.07f); // at its lowest, in shares of its size
    // The test also keeps an animation time of 0 from being divided by.
    const float left = m_HitTimeLeft > 0 ? m_HitTimeLeft / m_Common->HitColorAnimationTime : 0;
    for (size_t i = 0; i < m_Scales.size(); ++i)
        m_Renderers[i]->object().setLocalScale(m_Scales[i] * (1.f + Ducking * left));
    ShowColour();
}

/// Both colours, each by its strength.
void AgentHitEffect::ShowColour()
{
    static const eng::PropertyId HitColor("_HitColor");
    const eng::Colour hitColour = m_Common->HitColor;
    const float left = m_HitTimeLeft > 0 ? m_HitTimeLeft / m_Common->HitColorAnimationTime : 0;
    // Squaring makes the colours fade faster than the ducking. A hit of 0.2 and a tint of 0.6 give
    // a quarter of the hit colour in the mix, at alpha 0.8.
    const float hit = hitColour.a * left * left, tint = m_Tint.a * m_TintShare * m_TintShare;
    const float all = hit + tint;
    eng::Colour colour = all > 0 ? eng::mix(m_Tint, hitColour, hit / all) : hitColour;
    colour.a = std::min(all, 1.f);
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
