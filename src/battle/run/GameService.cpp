#include "battle/run/GameService.h"

#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "settings/gameplay/GameplayCommonSetting.h"

#include <cmath>

namespace Corvane {

namespace {

const RegisterService<GameService> Registered;

} // namespace

void GameService::OnStart(IContext& context)
{
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_BaseMultiplier = m_GameplayCommonSetting->GameSpeedMultiplier.x;
    Apply();
}

// --- the speed

float GameService::CurrentGameSpeed() const
{
    if (m_Ramp)
        return *m_Ramp;
    return m_Pauses > 0 ? 0 : m_ChosenSpeed;
}

void GameService::Apply()
{
    const float speed = CurrentGameSpeed();
    eng::Time::current().setScale(speed * GetSpeedMultiplier());
    if (speed != m_ToldSpeed)
        SpeedChanged.tell(m_ToldSpeed = speed);
}

void GameService::SetSpeed(float speed)
{
    m_ChosenSpeed = speed;
    Apply();
}

bool GameService::FastForward()
{
    constexpr float Step = 0.5f;
    if (!GameRunning())
        return false;
    const float next = (std::floor(m_ChosenSpeed / Step) + 1) * Step;
    const bool isFaster = CanChangeSpeed() && next <= m_MaxSpeed;
    SetSpeed(isFaster ? std::max(next, m_MinSpeed) : m_MinSpeed);
    return isFaster;
}

// --- a run

void GameService::StartGameplay(bool isStageCompleted)
{
    const eng::Vec2 speeds = m_GameplayCommonSetting->GetGameSpeeds(isStageCompleted);
    m_MinSpeed = speeds.x;
    m_MaxSpeed = speeds.y;
    m_RunMultiplier = m_GameplayCommonSetting->GameSpeedMultiplier.y;
    SetSpeed(isStageCompleted ? m_MaxSpeed : m_MinSpeed);
}

void GameService::EndGameplay()
{
    m_MinSpeed = m_MaxSpeed = m_RunMultiplier = 1;
    Reset();
}

void GameService::Reset()
{
    EndRamp();
    SetSpeed(m_MinSpeed);
}

// --- pauses

eng::Subscription GameService::PauseGame()
{
    ++m_Pauses;
    EndRamp();
    Apply();
    return eng::Subscription([end = eng::Callback<>(this, &GameService::EndPause)] {
        if (!end.isGone())
            end();
    });
}

void GameService::EndPause()
{
    --m_Pauses;
    Apply();
}

// --- changes that are seen

eng::Task<> GameService::SetSpeedInPausedGame(float targetSpeed, float duration, eng::Ease ease)
{
    return Ramp(CurrentGameSpeed(), targetSpeed, duration, ease);
}

eng::Task<> GameService::UnPausedGameGradually(eng::Subscription pause, float duration, eng::Ease ease)
{
    co_await Ramp(CurrentGameSpeed(), m_ChosenSpeed, duration, ease);
    pause.end();
}

void GameService::EndRamp()
{
    ++m_RampNumber;
    m_Ramp.reset();
}

eng::Task<> GameService::Ramp(float from, float to, float duration, eng::Ease ease)
{
    const int number = ++m_RampNumber;
    const double start = eng::sinceStart();
    for (float share = 0; share < 1;) {
        share = std::min(static_cast<float>(eng::sinceStart() - start) / duration, 1.f);
        m_Ramp = std::lerp(from, to, eng::ease(ease, share));
        Apply();
        co_await eng::nextFrame(eng::life(lifeMark()));
        if (number != m_RampNumber)
            co_return;
    }
    m_Ramp.reset();
    Apply();
}

} // namespace Corvane
