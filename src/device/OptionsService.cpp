#include "device/OptionsService.h"

#include "device/sound/AudioSystemSettings.h"
#include "engine/audio/Audio.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "userdata/CommonData.h"

#include <cmath>

namespace Corvane {

namespace {

const RegisterService<OptionsService> Registered;

void Apply(OptionsAudioGroup group, float volume)
{
    constexpr float Silent = 0.0001f; // -80 decibels
    eng::Audio::current().setVolume(eng::nameOf(group), 20 * std::log10(std::clamp(volume, Silent, 1.0f)));
}

} // namespace

void OptionsService::OnStart(IContext&)
{
    Apply(OptionsAudioGroup::Music, UserData<CommonData>().GetMusicState());
    Apply(OptionsAudioGroup::Sound, UserData<CommonData>().GetSoundState());
}

float OptionsService::GetLevel(OptionLevel option) const
{
    auto& commonData = UserData<CommonData>();
    switch (option) {
    case OptionLevel::Music:
        return commonData.GetMusicState();
    case OptionLevel::Sound:
        return commonData.GetSoundState();
    case OptionLevel::CameraShake:
        return commonData.GetCameraShakeGlobalIntensity();
    case OptionLevel::Haptics:
        break;
    }
    return commonData.GetHapticFeedbackGlobalIntensity();
}

void OptionsService::SetLevel(OptionLevel option, float level)
{
    auto& commonData = UserData<CommonData>();
    switch (option) {
    case OptionLevel::Music:
        commonData.SetMusicState(level);
        Apply(OptionsAudioGroup::Music, level);
        break;
    case OptionLevel::Sound:
        commonData.SetSoundState(level);
        Apply(OptionsAudioGroup::Sound, level);
        break;
    case OptionLevel::CameraShake:
        commonData.SetCameraShakeGlobalIntensity(level);
        break;
    case OptionLevel::Haptics:
        commonData.SetHapticFeedbackGlobalIntensity(level);
        break;
    }
}

void OptionsService::SaveChanges()
{
    UserData<CommonData>().Save();
}

} // namespace Corvane
