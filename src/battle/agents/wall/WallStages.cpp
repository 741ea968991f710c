/*
 * Switches on an object for each stage that the health share has sunk to, one per call at most,
 * and switches it off as soon as the share rises above its value.
 */
#include "battle/agents/wall/WallStages.h"

#include "settings/SettingsManager.h"
#include "settings/gameplay/GameplayCommonSetting.h"

namespace Corvane {

void WallStages::Reset()
{
    m_Broken = 0;
    m_Rest = 0;
    for (const WallStage& stage : m_WallStages)
        stage.Go->setActive(false);
}

void WallStages::OnUpdate(float time, float healthShare, const BattleEffects& effects)
{
    constexpr float SecondsBetween = 0.5f; // a heavy blow is seen stage by stage
    while (m_Broken > 0 && healthShare > m_WallStages[m_Broken - 1].Value)
        m_WallStages[--m_Broken].Go->setActive(false);
    // With values 0.75 and 0.5, a fall from full health to 0.4 shows the first stage at once and
    // the second half a second later.
    m_Rest = std::max(m_Rest - time, 0.f);
    if (m_Rest > 0 || m_Broken == m_WallStages.size() || healthShare > m_WallStages[m_Broken].Value)
        return;
    m_Rest = SecondsBetween;
    m_WallStages[m_Broken++].Go->setActive(true);
    const auto& common = *SettingsManager::Get<GameplayCommonSetting>();
    effects.Feel(common.WallStageDestruction);
    effects.Play(common.DefendedBaseBreakAudio);
}

} // namespace Corvane
