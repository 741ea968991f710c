/*
 * Finds the animator at the start if none was set, then works out the clip position in every
 * update.
 */
#include "core/effects/AnimatorDebugInfo.h"

#include <cmath>

namespace Corvane {

void AnimatorDebugInfo::start()
{
    if (!m_Animator)
        m_Animator = get<eng::Animator>();
}

void AnimatorDebugInfo::update()
{
    // A 2 second clip at state time 1.25 gives 2.5, wrapped to 0.5. Without a clip the last value
    // stays.
    if (m_Animator && m_Animator->clip())
        CurrentAnimationTime = static_cast<float>(
            std::fmod(static_cast<double>(m_Animator->clipSeconds()) * m_Animator->stateTime(),
                static_cast<double>(m_Animator->clipSeconds())));
}

} // namespace Corvane
