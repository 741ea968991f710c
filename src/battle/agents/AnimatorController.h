#pragma once

#include "battle/BattleIds.h"
#include "engine/motion/Animator.h"

namespace Corvane {

/// How fast the animations of an enemy run by themselves.
enum class EnemyAnimatorSpeedMultiplier { Idle, Walk, Charge, Attack, Death };

/// Which one of similar animations is meant.
struct ValueHolder {
    int Variant = 0;
    int Element = 0;
    bool BoolValue = false;

    static ValueHolder RandomVariant(int variants, int element = 0);
};

/// Plays animations that settings name, so that game code knows no parameters of animators.
class AnimatorController final : public eng::Component {
    DESCRIBED(AnimatorController, eng::Component)
    FIELD(eng::Handle<eng::Animator>, m_Animator);

public:
    enum class IfPlaying { Restart, Leave };
    /// An id without settings plays nothing.
    void Play(const AnimationSettingId& animation, const ValueHolder& values = {},
        IfPlaying ifPlaying = IfPlaying::Leave);
    void ResetTrigger(const AnimationSettingId& animation);
    void SetBaseSpeed(EnemyAnimatorSpeedMultiplier kind, float speed);
    void SetWalkOffset(float share); // of the walk, at which it begins
    void SetSpeedMultiplier(float multiplier); // of all; 0 freezes it
};

} // namespace Corvane
