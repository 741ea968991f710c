#include "device/feel/FeelService.h"

#include "device/feel/FeelActionSetting.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "userdata/CommonData.h"

#include <algorithm>
#include <numbers>

namespace Corvane {

namespace {

const RegisterService<FeelService> Registered;

bool IsOver(const FeelActionSetting& setting, float time)
{
    return std::ranges::none_of(setting.Modules,
        [time](const CameraShakeModule& module) { return time < module.StartTime + module.Duration; });
}

} // namespace

void FeelService::OnStart(IContext& context)
{
    m_User = context.UserData().Require<CommonData>();
    m_Running.reserve(MaxConcurrentActions);
}

bool FeelService::Start(const FeelActionSettingsId& action, const Source& source)
{
    if (m_Running.empty())
        m_Receiver = CameraShakeReceiver::Find();
    const FeelActionSetting* setting = action.IsEmpty() ? nullptr : action.GetSettings();
    const float strength
        = std::clamp(source.Intensity, 0.f, 1.f) * 2 * m_User->GetCameraShakeGlobalIntensity();
    if (!setting || !setting->ActionEnabled || setting->Modules.empty() || strength <= 0 || !m_Receiver
        || !MakeRoomFor(*setting))
        return false;
    m_Running.push_back({
        .Setting = setting,
        .Time = -std::max(source.StartDelay, 0.f),
        .Strength = strength,
        .Seed = eng::sharedRandom().range(0.f, 100.f),
        .Position = source.Position.value_or(m_Receiver->object().position()),
    });
    return true;
}

bool FeelService::MakeRoomFor(const FeelActionSetting& setting)
{
    if (m_Running.size() < MaxConcurrentActions)
        return true;
    const auto least = std::ranges::min_element(
        m_Running, {}, [](const Running& action) { return action.Setting->Priority; });
    if (least->Setting->Priority >= setting.Priority)
        return false;
    m_Running.erase(least);
    return true;
}

void FeelService::OnUpdate(float time)
{
    if (!m_Receiver) {
        m_Running.clear();
        return;
    }
    CameraShake sum;
    for (Running& action : m_Running) {
        action.Time += action.Setting->UseUnscaledTime ? eng::realFrameTime() : time;
        for (const CameraShakeModule& module : action.Setting->Modules) {
            const CameraShake shake = ShakeOf(action, module);
            sum.Offset += shake.Offset;
            sum.Roll += shake.Roll;
        }
    }
    std::erase_if(m_Running, [](const Running& action) { return IsOver(*action.Setting, action.Time); });
    m_Receiver->Apply(sum);
}

CameraShake FeelService::ShakeOf(const Running& action, const CameraShakeModule& module) const
{
    const float time = action.Time - module.StartTime;
    if (time < 0 || time >= module.Duration)
        return {};
    float strength = action.Strength * (1 - glm::smoothstep(0.f, module.Duration, time));
    if (module.FalloffRadius > 0) {
        const float distance = glm::distance(m_Receiver->object().position(), action.Position);
        strength *= std::max(1 - distance / module.FalloffRadius, 0.f);
    }
    const float swings = module.Frequency * time;
    if (module.Direction != eng::Vec2(0)) {
        const eng::Vec2 kick = glm::normalize(module.Direction)
            * (strength * std::cos(2 * std::numbers::pi_v<float> * swings));
        return {kick * module.PositionAmplitude, -kick.x * module.RotationAmplitude};
    }
    const auto tremble
        = [&](float way) { return (eng::noise(swings, action.Seed + way) - 0.5f) * 2 * strength; };
    return {eng::Vec2(tremble(0), tremble(200)) * module.PositionAmplitude,
        tremble(400) * module.RotationAmplitude};
}

} // namespace Corvane
