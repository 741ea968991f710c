#pragma once

#include "engine/motion/Animator.h"

namespace Corvane {

/// Tells where the animator's present clip stands: for designers who time hits and sounds.
class AnimatorDebugInfo final : public eng::Component {
    DESCRIBED(AnimatorDebugInfo, eng::Component)
    FIELD(float, CurrentAnimationTime) = 0; // seconds into the clip
    FIELD(eng::Handle<eng::Animator>, m_Animator); // none: the one on this object

public:
    float Seconds() const { return CurrentAnimationTime; }

private:
    void start() override;
    void update() override;
};

} // namespace Corvane
