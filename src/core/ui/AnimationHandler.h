#pragma once

#include "engine/motion/ClipPlayer.h"
#include "engine/tasks/Time.h"

namespace Corvane {

/// Plays the clips of a widget or model. Where no clip is given, the player's default clip is meant. On an
/// inactive object it logs an error and plays nothing.
class AnimationHandler final : public eng::Component {
    DESCRIBED(AnimationHandler, eng::Component)
    using Clip = eng::AssetRef<eng::Clip>;
    FIELD(eng::Handle<eng::ClipPlayer>, m_Animation); // none: the one on this object
    FIELD(bool, m_SetWrapMode) = false; // play clips as `m_WrapMode` says, whatever they say themselves
    FIELD(eng::ClipWrap, m_WrapMode) = eng::ClipWrap::Once;

public:
    void PlayAnimation();
    void PlayAnimation(const Clip& clip);
    void PlayAnimation(std::string_view clipName); // one that the player has already
    /// Until it has finished or the object is switched off. On the real clock it also runs in pauses.
    eng::Task<> PlayAnimationAsync(eng::Clock clock = eng::Clock::Game);
    eng::Task<> PlayAnimationAsync(const Clip& clip, eng::Clock clock = eng::Clock::Game);
    bool IsPlaying() const { return m_Animation && m_Animation->isPlaying(); }
    void Stop(); // everything stays as it shows

    /// Shows one pose of the clip at once and stops there; also on an inactive object.
    void ResetToStart() { SetToPosition(0); }
    void ResetToStart(const Clip& clip) { SetToPosition(clip, 0); }
    void ResetToEnd() { SetToPosition(1); }
    void ResetToEnd(const Clip& clip) { SetToPosition(clip, 1); }
    void SetToPosition(float position); // 0..1 of its length
    void SetToPosition(const Clip& clip, float position);

    // --- the default clip while it plays
    void Pause();
    void Resume(); // at normal speed
    void SeekToTime(float time);

private:
    void created() override { TakePlayer(); }
    void enabled() override { TakePlayer(); } // a pooled copy has lost what it took in its last life
    void TakePlayer();
    std::string GetDefaultName() const;
    std::string Add(const Clip& clip); // answers its name
    bool Start(std::string_view clipName, eng::Clock clock = eng::Clock::Game);
    eng::Task<> PlayToEnd(std::string clipName, eng::Clock clock);
    void ShowPose(const std::string& clipName, float position);
};

} // namespace Corvane
