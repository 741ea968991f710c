/*
 * Carries the player's volumes between the saved data and the mixer. OnStart fetches the data that
 * the other methods work on, so it has to come first; it also applies what was stored. After that
 * a setter both stores and applies.
 */
#include "device/sound/OptionsService.h"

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
    // The logarithm of 0 would be minus infinity, so there is a floor. 1 gives 0 decibels, 0.5
    // about -6.
    constexpr float Silent = 0.0001f; // -80 decibels
    eng::Audio::current().setVolume(eng::nameOf(group), 20 * std::log10(std::clamp(volume, Silent, 1.0f)));
}

} // namespace

void OptionsService::OnStart(IContext& context)
{
    m_CommonData = context.UserData().Require<CommonData>();
    Apply(OptionsAudioGroup::Music, GetMusicState());
    Apply(OptionsAudioGroup::Sound, GetSoundState());
}

float OptionsService::GetMusicState() const
{
    return m_CommonData->GetMusicState();
}

float OptionsService::GetSoundState() const
{
    return m_CommonData->GetSoundState();
}

void OptionsService::SetMusicState(float volume)
{
    // Handed on as it comes: the clamping in Apply concerns only what is heard.
    m_CommonData->SetMusicState(volume);
    Apply(OptionsAudioGroup::Music, volume);
}

void OptionsService::SetSoundState(float volume)
{
    m_CommonData->SetSoundState(volume);
    Apply(OptionsAudioGroup::Sound, volume);
}

void OptionsService::SaveChanges()
{
    m_CommonData->Save(true);
}

} // namespace Corvane
