#include "battle/agents/enemies/EnemySpawnPoint.h"

namespace Corvane {

void EnemySpawnPoint::OnSpawnInitialize(eng::Vec3 worldPosition, int kind)
{
    m_Kind = kind;
    object().setPosition(worldPosition);
    object().setActive(true);
}

eng::Task<> EnemySpawnPoint::PlayShowAnimation()
{
    return m_ShowAnimationHandler ? m_ShowAnimationHandler->PlayAnimationAsync() : eng::finished();
}

eng::Task<> EnemySpawnPoint::PlayHideAnimation()
{
    if (!m_HideAnimationHandler)
        co_return;
    const eng::Handle<EnemySpawnPoint> self = this;
    co_await m_HideAnimationHandler->PlayAnimationAsync();
    if (self) // else it went back into its pool, as at the end of a run
        m_HideAnimationHandler->ResetToStart();
}

} // namespace Corvane
