#include "core/ui/AnimationHandler.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

namespace {

/// Moves the clip that plays by hand, on real time. It ends early when something else plays or nothing can.
eng::Task<> DriveOnRealTime(eng::Handle<eng::ClipPlayer> player, std::string clipName)
{
    const auto state = [&]() -> eng::ClipState* {
        return player && player->playing() && player->playing()->clip->name == clipName
            ? &player->state(clipName)
            : nullptr;
    };
    const float speed = std::exchange(state()->speed, 0.f);
    const bool loops = state()->wrap == eng::ClipWrap::Loop;
    for (float time = 0; eng::ClipState* shown = state(); time += eng::realFrameTime()) {
        if (!loops && time >= shown->seconds) {
            player->showPose(clipName, shown->seconds);
            break;
        }
        shown->time = loops ? std::fmod(time, shown->seconds) : time;
        co_await eng::next(eng::FramePoint::Late);
    }
    if (player && player->has(clipName))
        player->state(clipName).speed = speed;
}

} // namespace

void AnimationHandler::PlayAnimation()
{
    Start(GetDefaultName());
}

void AnimationHandler::PlayAnimation(const Clip& clip)
{
    Start(Add(clip));
}

void AnimationHandler::PlayAnimation(std::string_view clipName)
{
    Start(clipName);
}

eng::Task<> AnimationHandler::PlayAnimationAsync(eng::Clock clock)
{
    return PlayToEnd(GetDefaultName(), clock);
}

eng::Task<> AnimationHandler::PlayAnimationAsync(const Clip& clip, eng::Clock clock)
{
    return PlayToEnd(Add(clip), clock);
}

void AnimationHandler::Stop()
{
    m_Animation->stop();
}

void AnimationHandler::SetToPosition(float position)
{
    ShowPose(GetDefaultName(), position);
}

void AnimationHandler::SetToPosition(const Clip& clip, float position)
{
    ShowPose(Add(clip), position);
}

void AnimationHandler::Pause()
{
    m_Animation->state(GetDefaultName()).speed = 0;
}

void AnimationHandler::Resume()
{
    m_Animation->state(GetDefaultName()).speed = 1;
}

void AnimationHandler::SeekToTime(float time)
{
    eng::ClipState& state = m_Animation->state(GetDefaultName());
    state.time = std::clamp(time, 0.f, state.seconds);
}

void AnimationHandler::TakePlayer()
{
    if (m_Animation)
        return;
    m_Animation = get<eng::ClipPlayer>();
    if (m_Animation)
        m_Animation->setPlaysByItself(false);
}

std::string AnimationHandler::GetDefaultName() const
{
    if (!m_Animation->defaultClip())
        throw eng::Error(eng::ErrorKind::InvalidState,
            "Default clip in Animation component is NULL. " + eng::path(m_Animation.get()));
    return m_Animation->defaultClip()->name;
}

std::string AnimationHandler::Add(const Clip& clip)
{
    if (!clip)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "AnimationClip in Animation component is NULL. " + eng::path(m_Animation.get()));
    if (!m_Animation->has(clip->name) || m_Animation->state(clip->name).clip != clip.share())
        m_Animation->add(clip);
    return clip->name;
}

bool AnimationHandler::Start(std::string_view clipName)
{
    if (!m_Animation->isRunning()) {
        eng::logError(
            "Animation component has to be active before you will use it. " + eng::path(m_Animation.get()));
        return false;
    }
    m_Animation->setPlaysByItself(false);
    if (m_SetWrapMode)
        m_Animation->state(clipName).wrap = m_WrapMode;
    m_Animation->play(clipName);
    return true;
}

eng::Task<> AnimationHandler::PlayToEnd(std::string clipName, eng::Clock clock)
{
    if (!Start(clipName))
        co_return;
    const eng::Handle<eng::ClipPlayer> player = m_Animation;
    if (clock == eng::Clock::Real)
        co_await DriveOnRealTime(player, clipName);
    else
        co_await player->ended();
}

void AnimationHandler::ShowPose(const std::string& clipName, float position)
{
    const float seconds = m_Animation->state(clipName).seconds;
    m_Animation->showPose(clipName, std::clamp(position, 0.f, 1.f) * seconds);
}

} // namespace Corvane
