#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/Time.h"

namespace eng {
struct Clip;
}

namespace Corvane {

/// Plays the clips of a widget or model. Where no clip is given, the player's default clip is meant. On an
/// inactive object it logs an error and plays nothing.
class AnimationHandler final : public eng::Component {
    DESCRIBED(AnimationHandler, eng::Component)
    using Clip = eng::AssetRef<eng::Clip>;
    FIELD(eng::Handle<eng::Component>, m_Animation); // a ClipPlayer; none: the one on this object

public:
    void PlayAnimation();
    void PlayAnimation(const Clip& clip);
    void PlayAnimation(std::string_view clipName); // one that the player has already
    /// Until it has finished or the object is switched off. On the real clock it also runs in pauses.
    eng::Task<> PlayAnimationAsync(eng::Clock clock = eng::Clock::Game);
    eng::Task<> PlayAnimationAsync(Clip clip, eng::Clock clock = eng::Clock::Game);
    bool IsPlaying() const;
    void Stop(); // everything stays as it shows

    /// Shows one pose of the clip at once and stops there.
    void ResetToStart();
    void ResetToStart(const Clip& clip);
    void ResetToEnd();
    void ResetToEnd(const Clip& clip);
    void SetToPosition(float position); // 0..1 of its length
    void SetToPosition(const Clip& clip, float position);

    // --- the default clip while it plays
    void Pause();
    void Resume(); // at normal speed
    void SeekToTime(float time);
};

} // namespace Corvane
