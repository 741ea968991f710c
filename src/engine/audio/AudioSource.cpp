/*
 * Plays a component's sound through a voice that the mixer reads. Settings live in the source's
 * own fields and are copied into the voice under the mixer's lock, since the device's thread may
 * be mixing. The voice joins the mixer at the first begin that has something to play; before that,
 * m_isKnown is false and stop, pause and resume do nothing.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"

namespace eng {

AudioSource::~AudioSource()
{
    Audio* audio = m_isKnown ? Audio::currentOrNone() : nullptr;
    if (!audio)
        return;
    // The mixer refers to the voice inside this object, so it has to let go before the memory
    // does.
    const auto locked = audio->m_mixer.lock();
    audio->m_mixer.remove(m_voice);
}

void AudioSource::setSound(const AssetRef<Sound>& sound)
{
    stop();
    m_sound = sound;
}

void AudioSource::setVolume(float volume)
{
    m_volume = volume;
    applySettings();
}

void AudioSource::setSide(float side)
{
    m_side = side;
    applySettings();
}

void AudioSource::setLoops(bool loops)
{
    m_loops = loops;
    applySettings();
}

void AudioSource::setGroup(std::string_view group)
{
    m_group = group;
    applySettings();
}

void AudioSource::setIgnoresPause(bool ignores)
{
    m_ignoresPause = ignores;
    applySettings();
}

void AudioSource::applySettings()
{
    if (!m_isKnown)
        return;
    const SoundGroup* group = findGroup();
    const auto locked = Audio::current().m_mixer.lock();
    putSettings(group);
}

const SoundGroup* AudioSource::findGroup() const
{
    return m_group.empty() ? nullptr : &Audio::current().group(m_group);
}

void AudioSource::putSettings(const SoundGroup* group)
{
    m_voice.group = group;
    m_voice.volume = m_volume;
    // Side 0 gives both ears 1, side 0.5 gives {0.5, 1}, and side -1 gives {2, 0}, cut to {1, 0}:
    // one ear gets quieter, the other no louder.
    m_voice.ears = glm::clamp(Vec2(1 - m_side, 1 + m_side), 0.f, 1.f);
    m_voice.loops = m_loops;
    m_voice.ignoresPause = m_ignoresPause;
}

double AudioSource::position() const
{
    // Read without the lock, from seen; so whoever moves now from here must set seen as well.
    return m_sound ? m_voice.seen.position / m_sound->rate() : 0;
}

void AudioSource::setPosition(double seconds)
{
    if (!m_sound)
        return;
    Mixer& mixer = Audio::current().m_mixer;
    const auto locked = mixer.lock();
    mixer.letRunOut(m_voice);
    const auto end = static_cast<double>(m_sound->samples());
    m_voice.now.position = m_voice.seen.position = std::clamp(seconds * m_sound->rate(), 0.0, end);
}

void AudioSource::play()
{
    begin(0);
}

void AudioSource::playAt(double clock)
{
    begin(nearest(clock * Mixer::Rate));
}

void AudioSource::begin(int64_t sample)
{
    if (!isRunning() || !m_sound || m_sound->samples() == 0)
        return;
    Mixer& mixer = Audio::current().m_mixer;
    const SoundGroup* group = findGroup();
    auto reader = m_sound->reader(); // opening a long sound takes a moment: not under the lock
    const auto locked = mixer.lock();
    if (!std::exchange(m_isKnown, true))
        mixer.add(m_voice);
    mixer.letRunOut(m_voice);
    putSettings(group);
    // The old reader ends up in the local variable, which is declared before the lock and so is
    // destroyed after the lock is released.
    std::swap(m_voice.reader, reader);
    m_voice.sound = m_sound.share();
    m_voice.startsAt = sample;
    m_voice.isPaused = false;
    // A voice that was playing, even if paused, starts over; one that wasn't keeps the place that
    // setPosition gave it.
    if (std::exchange(m_voice.now.isPlaying, true))
        m_voice.now.position = 0;
    m_voice.seen = m_voice.now;
}

void AudioSource::stop()
{
    if (!m_isKnown)
        return;
    Mixer& mixer = Audio::current().m_mixer;
    const auto locked = mixer.lock();
    mixer.letRunOut(m_voice);
    // Forgets the position, unlike pause, which leaves now alone so that resume goes on from
    // there.
    m_voice.now = m_voice.seen = {};
    m_voice.isPaused = false;
}

void AudioSource::pause()
{
    if (!m_isKnown)
        return;
    Mixer& mixer = Audio::current().m_mixer;
    const auto locked = mixer.lock();
    mixer.letRunOut(m_voice);
    m_voice.isPaused = true;
}

void AudioSource::resume()
{
    if (!m_isKnown)
        return;
    const auto locked = Audio::current().m_mixer.lock();
    m_voice.isPaused = false;
}

} // namespace eng
