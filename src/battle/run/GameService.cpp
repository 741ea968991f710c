#include "battle/run/GameService.h"

#include "battle/GameplayCommonSetting.h"
#include "device/IDebugService.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "offers/IGameSpeedSettings.h"
#include "offers/IVipSystemService.h"

#include <cmath>

namespace Corvane {

namespace {

const RegisterService<GameService> Registered;

constexpr const char* ChosenSpeedKey = "BattleSpeed"; // in percent, as the player last set it
constexpr const char* PassSpeedKey = "BattleSpeedWithPass"; // apart: a first pass begins at its fastest

} // namespace

void GameService::OnStart(IContext& context)
{
    m_Context = &context;
    m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
    m_VipSystemService = context.Services().Require<IVipSystemService>();
    m_VipSystemService->PassesChanged.add({this, &GameService::OnPassesChanged});
    m_BaseMultiplier = m_GameplayCommonSetting->GameSpeedMultiplier.x;
    Apply();
    if (auto* debug = context.Services().Get<IDebugService>())
        debug->AddCommand({"speed", "sets how fast this battle runs: speed 4",
            [this](const std::string& speed) { SetSpeed(std::clamp(std::stof(speed), 0.1f, 10.f)); }});
}

// --- the speed

float GameService::Speed() const
{
    if (m_Ramp)
        return *m_Ramp;
    return m_Pauses > 0 ? 0 : m_ChosenSpeed;
}

void GameService::Apply()
{
    eng::Time::current().setScale(Speed() * GetSpeedMultiplier());
    if (const float speed = CurrentGameSpeed(); speed != m_ToldSpeed)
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
    const float speed = isFaster ? std::max(next, m_MinSpeed) : m_MinSpeed;
    if (CanChangeSpeed())
        Choose(speed);
    else
        SetSpeed(speed);
    return isFaster;
}

void GameService::Choose(float speed)
{
    SetSpeed(speed);
    eng::Preferences::current().set(m_SpeedKey, eng::nearestInt(speed * 100));
}

// --- a run

void GameService::StartGameplay(bool isStageCompleted, FirstSpeed first)
{
    m_IsStageCompleted = isStageCompleted;
    m_FirstSpeed = first;
    m_RunMultiplier = m_GameplayCommonSetting->GameSpeedMultiplier.y;
    FindSpeeds();
}

void GameService::FindSpeeds()
{
    const GameplayCommonSetting& common = *m_GameplayCommonSetting;
    const auto* pass = m_VipSystemService->GetEffect<IGameSpeedSettings>();
    const eng::Vec2 speeds = pass
        ? pass->GetGameSpeeds(*m_IsStageCompleted, m_VipSystemService->HasLifeTime(*pass))
        : common.GetGameSpeeds(*m_IsStageCompleted);
    m_ShownMinSpeed = m_MinSpeed = speeds.x;
    m_MaxSpeed = speeds.y;
    if (!pass && common.m_ABTestSpeedCondition && IsTrue(common.m_ABTestSpeedCondition.get(), *m_Context))
        m_MinSpeed = common.m_ABTestMinSpeed;
    m_HasNewPass = false;
    m_SpeedKey = pass ? PassSpeedKey : ChosenSpeedKey;
    const auto chosen = static_cast<float>(eng::Preferences::current().integer(m_SpeedKey)) / 100;
    if (chosen > 0)
        SetSpeed(std::clamp(chosen, m_MinSpeed, m_MaxSpeed));
    else
        SetSpeed(
            pass || (*m_IsStageCompleted && m_FirstSpeed == FirstSpeed::Usual) ? m_MaxSpeed : m_MinSpeed);
}

void GameService::EndGameplay()
{
    m_IsStageCompleted.reset();
    m_MinSpeed = m_ShownMinSpeed = m_MaxSpeed = m_RunMultiplier = 1;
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
    if (m_Pauses == 0 && m_HasNewPass && m_IsStageCompleted) {
        const float fastest = m_MaxSpeed;
        FindSpeeds();
        if (m_MaxSpeed > fastest)
            Choose(m_MaxSpeed); // what the player has just paid for, whatever he chose before
    }
    Apply();
}

// --- changes that are seen

eng::Task<> GameService::SetSpeedInPausedGame(float targetSpeed, float duration, eng::Ease ease)
{
    return Ramp(Speed(), targetSpeed, duration, ease);
}

eng::Task<> GameService::UnPausedGameGradually(eng::Subscription pause, float duration, eng::Ease ease)
{
    co_await Ramp(Speed(), m_ChosenSpeed, duration, ease);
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
