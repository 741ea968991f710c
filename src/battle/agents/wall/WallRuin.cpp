/*
 * Keeps two positions in the body's list of stages: one follows health at once, the other trails
 * behind it as the breaks are played. A heavy blow can therefore move the first by several stages
 * while the updates show them one by one. Healing draws both back, and without a body neither
 * moves.
 */
#include "battle/agents/wall/WallRuin.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/effects/BattleEffects.h"

namespace Corvane {

void WallRuin::Begin(WallDefendedBaseData* body)
{
    // Must run while the old body is still set: infinite health lies above every finite threshold,
    // so stages already shown as broken go back to their start.
    SetHealth(std::numeric_limits<float>::infinity());
    m_Materials.clear();
    m_WallNextStage = m_NextToFall = 1;
    m_Body = body;
    if (!body)
        return;
    for (const WallStage& stage : body->m_WallStages)
        for (const eng::Handle<eng::SolidVisual>& renderer : stage.Renderers)
            m_Materials.push_back(renderer->own());
}

int WallRuin::SetHealth(float health)
{
    if (!m_Body)
        return 0;
    const auto& stages = m_Body->m_WallStages;
    while (m_WallNextStage < stages.size() && health <= stages[m_WallNextStage].Value)
        ++m_WallNextStage;
    int restored = 0;
    // With thresholds 0.75, 0.5 and 0.25 after the first stage, health 0.4 breaks two; healing to
    // 0.6 restores the second of them. It counts as restored even if its break was never shown,
    // but only a shown one has its clip reset.
    for (; m_WallNextStage > 1 && health > stages[m_WallNextStage - 1].Value; ++restored) {
        if (--m_WallNextStage >= m_NextToFall)
            continue; // nobody has seen it break
        m_NextToFall = m_WallNextStage;
        m_Body->m_WallStagesAnimationHandler->ResetToStart(stages[m_WallNextStage].Clip);
    }
    return restored;
}

void WallRuin::OnUpdate(const BattleEffects& effects, const GameplayCommonSetting& common)
{
    if (!m_Body || m_NextToFall == m_WallNextStage || m_Body->m_WallStagesAnimationHandler->IsPlaying())
        return;
    effects.Feel(common.WallStageDestruction);
    effects.Play(common.DefendedBaseBreakAudio);
    m_Body->m_WallStagesAnimationHandler->PlayAnimation(m_Body->m_WallStages[m_NextToFall++].Clip);
}

void WallRuin::Flash(eng::Colour colour)
{
    static const eng::PropertyId EmissionColour("_EmissionColor");
    for (const std::shared_ptr<eng::Material>& material : m_Materials)
        material->setColour(EmissionColour, colour);
}

} // namespace Corvane
