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

void OptionsService::OnStart(IContext& context)
{
    m_CommonData = context.UserData().Require<CommonData>();
    Apply(OptionsAudioGroup::Music, m_CommonData->GetMusicState());
    Apply(OptionsAudioGroup::Sound, m_CommonData->GetSoundState());
}

float OptionsService::GetLevel(OptionLevel option) const
{
    switch (option) {
    case OptionLevel::Music:
        return m_CommonData->GetMusicState();
    case OptionLevel::Sound:
        return m_CommonData->GetSoundState();
    case OptionLevel::CameraShake:
        return m_CommonData->GetCameraShakeGlobalIntensity();
    case OptionLevel::Haptics:
        break;
    }
    return m_CommonData->GetHapticFeedbackGlobalIntensity();
}

void OptionsService::SetLevel(OptionLevel option, float level)
{
    switch (option) {
    case OptionLevel::Music:
        m_CommonData->SetMusicState(level);
        Apply(OptionsAudioGroup::Music, level);
        break;
    case OptionLevel::Sound:
        m_CommonData->SetSoundState(level);
        Apply(OptionsAudioGroup::Sound, level);
        break;
    case OptionLevel::CameraShake:
        m_CommonData->SetCameraShakeGlobalIntensity(level);
        break;
    case OptionLevel::Haptics:
        m_CommonData->SetHapticFeedbackGlobalIntensity(level);
        break;
    }
}

void OptionsService::SaveChanges()
{
    m_CommonData->Save();
}

} // namespace Corvane
