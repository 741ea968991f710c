/*
 * Plays the mixer through SDL's sound device and keeps the clock that the game sees. With a
 * device, SDL calls fill on a thread of its own; without one, advance moves the mixer on by the
 * time that has passed. Pause and volumes are therefore changed under the mixer's lock.
 */
#include "engine/audio/Audio.h"

#include "engine/base/Log.h"
#include "engine/tasks/Time.h"

#include <SDL.h>

#include <utility>

namespace eng {

namespace {

constexpr float Silent = -80; // decibels
constexpr int DeviceSamples = 512; // 11 ms from a tap to its knock

void SDLCALL fill(void* mixer, Uint8* bytes, int size)
{
    // A Vec2 is one sample for two channels, 8 bytes: 4096 bytes are 512 samples.
    static_cast<Mixer*>(mixer)->mix(
        {reinterpret_cast<Vec2*>(bytes), static_cast<size_t>(size) / sizeof(Vec2)});
}

} // namespace

Audio::~Audio()
{
    if (m_device != 0)
        SDL_CloseAudioDevice(m_device);
}

void Audio::openDevice()
{
    if (m_device != 0) {
        if (SDL_GetAudioDeviceStatus(m_device) != SDL_AUDIO_STOPPED)
            return;
        SDL_CloseAudioDevice(std::exchange(m_device, 0));
    }
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = DeviceSamples;
    wanted.callback = fill;
    wanted.userdata = &m_mixer;
    // The last 0 allows no other format: SDL converts for the device, so fill can rely on pairs of
    // floats.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (m_device == 0)
        logWarning(std::string("no sound: ") + SDL_GetError());
    else
        SDL_PauseAudioDevice(m_device, 0);
}

void Audio::advance()
{
    const auto now = static_cast<int64_t>(sinceStart() * Mixer::Rate);
    // Taken from the total time, so that the fraction of a sample cut off in this frame counts in
    // a later one. It is kept up with a device too, so losing it causes no jump.
    const int64_t samples = now - std::exchange(m_passed, now);
    if (m_device == 0) {
        if (m_listener) {
            m_heard.resize(static_cast<size_t>(samples));
            m_mixer.mix(m_heard);
            m_listener(m_heard);
        } else {
            m_mixer.skip(samples);
        }
    }
    const auto locked = m_mixer.lock();
    m_clock = static_cast<double>(m_mixer.clock()) / Mixer::Rate;
    m_mixer.showProgress();
}

void Audio::setPaused(bool isPaused)
{
    if (std::exchange(m_isPaused, isPaused) == isPaused)
        return; // the game says it in each frame, and the sound device's thread may have the lock
    const auto locked = m_mixer.lock();
    m_mixer.setPaused(isPaused);
}

SoundGroup& Audio::group(std::string_view name)
{
    const auto known = m_groups.find(name);
    return known != m_groups.end() ? known->second : m_groups.emplace(name, SoundGroup()).first->second;
}

void Audio::setVolume(std::string_view name, float decibels)
{
    SoundGroup& changed = group(name);
    const auto locked = m_mixer.lock();
    changed.decibels = std::clamp(decibels, Silent, 0.0f);
    // -20 decibels give a factor of 0.1. The lowest volume would still give 0.0001, so it is set
    // to 0.
    changed.factor = changed.decibels <= Silent ? 0 : std::pow(10.0f, changed.decibels / 20);
}

float Audio::volume(std::string_view name) const
{
    const auto known = m_groups.find(name);
    return known == m_groups.end() ? 0 : known->second.decibels;
}

} // namespace eng
