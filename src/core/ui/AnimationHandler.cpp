#include "core/ui/AnimationHandler.h"

#include "engine/base/Log.h"

namespace Corvane {

namespace {

void MissPlayer()
{
    static bool isKnown = false;
    if (!std::exchange(isKnown, true))
        eng::logWarning("AnimationHandler: the engine has no player for clips yet");
}

} // namespace

// clang-format off
void AnimationHandler::PlayAnimation() { MissPlayer(); }
void AnimationHandler::PlayAnimation(const Clip&) { MissPlayer(); }
void AnimationHandler::PlayAnimation(std::string_view) { MissPlayer(); }
eng::Task<> AnimationHandler::PlayAnimationAsync(eng::Clock) { MissPlayer(); return eng::finished(); }
eng::Task<> AnimationHandler::PlayAnimationAsync(Clip, eng::Clock) { MissPlayer(); return eng::finished(); }
bool AnimationHandler::IsPlaying() const { return false; }
void AnimationHandler::Stop() { }
void AnimationHandler::ResetToStart() { MissPlayer(); }
void AnimationHandler::ResetToStart(const Clip&) { MissPlayer(); }
void AnimationHandler::ResetToEnd() { MissPlayer(); }
void AnimationHandler::ResetToEnd(const Clip&) { MissPlayer(); }
void AnimationHandler::SetToPosition(float) { MissPlayer(); }
void AnimationHandler::SetToPosition(const Clip&, float) { MissPlayer(); }
void AnimationHandler::Pause() { }
void AnimationHandler::Resume() { }
void AnimationHandler::SeekToTime(float) { MissPlayer(); }
// clang-format on

} // namespace Corvane
