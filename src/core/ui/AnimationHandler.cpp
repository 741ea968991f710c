#include "core/ui/AnimationHandler.h"

namespace Corvane {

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

bool AnimationHandler::Start(std::string_view clipName, eng::Clock clock)
{
    if (!m_Animation->isRunning()) {
        eng::logError(
            "Animation component has to be active before you will use it. " + eng::path(m_Animation.get()));
        return false;
    }
    m_Animation->setPlaysByItself(false);
    eng::ClipState& state = m_Animation->state(clipName);
    if (m_SetWrapMode)
        state.wrap = m_WrapMode;
    if (clock == eng::Clock::Real && state.wrap != eng::ClipWrap::Loop)
        state.wrap = eng::ClipWrap::Once; // screens wait for its end
    state.clock = clock;
    m_Animation->play(clipName);
    return true;
}

eng::Task<> AnimationHandler::PlayToEnd(std::string clipName, eng::Clock clock)
{
    if (Start(clipName, clock))
        co_await m_Animation->ended();
}

void AnimationHandler::ShowPose(const std::string& clipName, float position)
{
    const float seconds = m_Animation->state(clipName).seconds;
    m_Animation->showPose(clipName, std::clamp(position, 0.f, 1.f) * seconds);
}

} // namespace Corvane
