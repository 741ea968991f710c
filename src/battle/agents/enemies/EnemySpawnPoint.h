#pragma once

#include "core/ui/AnimationHandler.h"

namespace Corvane {

/// Marks where enemies are about to come out.
class EnemySpawnPoint final : public eng::Component {
    DESCRIBED(EnemySpawnPoint, eng::Component)
    FIELD(eng::Handle<AnimationHandler>, m_ShowAnimationHandler); // may be none, as the next
    FIELD(eng::Handle<AnimationHandler>, m_HideAnimationHandler);

public:
    void OnSpawnInitialize(eng::Vec3 worldPosition, int kind);
    int Kind() const { return m_Kind; } // its place in the stage's list of marks
    eng::Task<> PlayShowAnimation();
    eng::Task<> PlayHideAnimation();

private:
    int m_Kind = 0;
};

} // namespace Corvane
