/*
 * Runs the feel actions that are under way. Starting one picks the modules that can do something
 * now and keeps them as waiting bits; each late update moves the time on, turns waiting modules
 * into active ones, ends those whose time is over and gives the sum of all shakes to the camera's
 * receiver. An action leaves the list once it has neither waiting nor active modules.
 */
#include "device/feel/FeelService.h"

#include "device/feel/FeelActionSetting.h"
#include "device/feel/GamepadRumble.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "settings/CheckedNumbers.h"
#include "userdata/CommonData.h"

#include <algorithm>

namespace Corvane {

namespace {

const CheckedNumbers<FeelActionSetting> Signed(NumberRange::AnySign, {"Priority"});
const RegisterService<FeelService> Registered;

/// Calls with each module whose bit is set, and its time since it began.
template <class Call>
void ForEach(uint32_t bits, const FeelActionSetting& setting, float time, const Call& call)
{
    // The bits are a copy, so the call may change the action's own bits during the loop. At 0.5 s,
    // a module with a StartTime of 0.2 is told 0.3.
    for (size_t i = 0; i < setting.Modules.size(); ++i)
        if (bits >> i & 1)
            call(*setting.Modules[i], 1u << i, time - setting.Modules[i]->StartTime);
}

} // namespace

FeelService::FeelService()
    : m_Haptics(std::make_unique<GamepadRumble>())
{
}

FeelService::~FeelService()
{
    // Another service may have taken the place since; that one must stay.
    if (Current == this)
        Current = nullptr;
}

void FeelService::SetHaptics(std::unique_ptr<IHapticProvider> device)
{
    m_Haptics = std::move(device);
}

void FeelService::OnStart(IContext& context)
{
    Current = this;
    m_User = context.UserData().Require<CommonData>();
    m_Running.reserve(MaxConcurrentActions);
}

void FeelService::OnFinish(IContext&)
{
    for (Running& action : m_Running)
        End(action);
    m_Running.clear();
}

bool FeelService::Start(const FeelActionSettingsId& action, const Source& source)
{
    const FeelActionSetting* setting = action.IsEmpty() ? nullptr : action.GetSettings();
    const float intensity = std::clamp(source.Intensity, 0.f, 1.f);
    if (!setting || !setting->ActionEnabled || intensity == 0)
        return false;
    // Looked up only while nothing runs, so that all running actions shake the same camera.
    if (m_Running.empty())
        m_Receiver = CameraShakeReceiver::Find();
    Running started;
    started.Setting = setting;
    // A delay is time below zero: after a delay of 0.2, a module with a StartTime of 0.1 begins
    // 0.3 s from now.
    started.Time = -std::max(source.StartDelay, 0.f);
    started.Run.Haptic = intensity * m_User->GetHapticFeedbackGlobalIntensity();
    started.Run.Device = m_Haptics.get();
    started.Run.Chance = eng::visualRandom().range(0.f, 1.f);
    if (m_Receiver) {
        const eng::Object& camera = m_Receiver->object();
        // A player's setting of 0.5 gives 1 at full intensity, the shake as designed. Without a
        // receiver it stays 0, which keeps camera shakes from starting.
        started.Run.Shake = intensity * 2 * m_User->GetCameraShakeGlobalIntensity();
        // The conjugate undoes the camera's rotation and so brings the distance into its own axes.
        // Without a position it is zero, and nothing is lost to distance.
        started.Run.FromSource = glm::conjugate(camera.rotation())
            * (camera.position() - source.Position.value_or(camera.position()));
    }
    for (size_t i = 0; i < setting->Modules.size(); ++i)
        if (setting->Modules[i]->CanStart(started.Run))
            started.Waiting |= 1u << i;
    // Room is made last, because it may end another action; one with nothing to do must not cost
    // that.
    if (started.Waiting == 0 || !MakeRoomFor(*setting))
        return false;
    BeginModules(started);
    m_Running.push_back(started);
    return true;
}

bool FeelService::MakeRoomFor(const FeelActionSetting& setting)
{
    if (m_Running.size() < MaxConcurrentActions)
        return true;
    // Among equals this finds the first, which is the oldest. A newcomer needs a higher priority
    // than the least one: with 1 as the lowest, another 1 is refused and a 2 replaces it.
    const auto least = std::ranges::min_element(
        m_Running, {}, [](const Running& action) { return action.Setting->Priority; });
    if (least->Setting->Priority >= setting.Priority)
        return false;
    End(*least);
    m_Running.erase(least);
    return true;
}

void FeelService::OnLateUpdate(float time)
{
    CameraShake sum;
    for (Running& action : m_Running) {
        action.Time += action.Setting->UseUnscaledTime ? eng::realFrameTime() : time;
        // Comes before the advance, so that a module already shakes in the frame in which it
        // begins.
        BeginModules(action);
        const CameraShake shake = Advance(action);
        sum.Offset += shake.Offset;
        sum.Roll += shake.Roll;
    }
    std::erase_if(m_Running, [](const Running& action) { return (action.Waiting | action.Active) == 0; });
    // Also passes on a sum of zero, which brings the camera back to rest.
    if (m_Receiver)
        m_Receiver->Apply(sum);
}

void FeelService::BeginModules(Running& action)
{
    ForEach(action.Waiting, *action.Setting, action.Time,
        [&](const FeelModule& module, uint32_t bit, float time) {
            if (time < 0)
                return;
            action.Waiting &= ~bit;
            action.Active |= bit;
            module.Begin(action.Run);
        });
}

CameraShake FeelService::Advance(Running& action)
{
    CameraShake sum;
    ForEach(
        action.Active, *action.Setting, action.Time, [&](const FeelModule& module, uint32_t bit, float time) {
            action.Run.Time = time;
            if (time >= module.Seconds()) {
                action.Active &= ~bit;
                return module.End(action.Run);
            }
            const CameraShake shake = module.ShakeOf(action.Run);
            sum.Offset += shake.Offset;
            sum.Roll += shake.Roll;
        });
    return sum;
}

void FeelService::End(Running& action)
{
    // Waiting modules are left out, since they never began.
    ForEach(action.Active, *action.Setting, action.Time,
        [&](const FeelModule& module, uint32_t, float) { module.End(action.Run); });
}

} // namespace Corvane
