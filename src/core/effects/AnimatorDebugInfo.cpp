#include "engine/motion/Animator.h"

#include <cmath>

namespace Corvane {

/// Tells where the animator's present clip stands: for designers who time hits and sounds.
class AnimatorDebugInfo final : public eng::Component {
    DESCRIBED(AnimatorDebugInfo, eng::Component)
    FIELD(float, CurrentAnimationTime) = 0; // seconds into the clip
    FIELD(eng::Handle<eng::Animator>, m_Animator); // none: the one on this object

    void start() override
    {
        if (!m_Animator)
            m_Animator = get<eng::Animator>();
    }
    void update() override
    {
        if (m_Animator && m_Animator->clip())
            CurrentAnimationTime = static_cast<float>(
                std::fmod(static_cast<double>(m_Animator->clipSeconds()) * m_Animator->stateTime(),
                    static_cast<double>(m_Animator->clipSeconds())));
    }
};

} // namespace Corvane
