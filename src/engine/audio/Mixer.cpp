/*
 * Adds voices up into stereo samples, or lets them go on unheard. mix() and skip() take the lock
 * themselves and send the voices through advance(), which moves their positions and, given a
 * buffer, has addSamples() resample the sound from what readAround() puts into m_read. That buffer
 * is shared and overwritten for the next voice. Voices that are cut short leave a fading tail in
 * m_runningOut, with which the next mix() begins. The other public methods need the caller to hold
 * the lock.
 */
#include "engine/audio/Mixer.h"

#include "engine/base/Spline.h"

#include <algorithm>

namespace eng {

namespace {

/// Many loud sounds at once grow dull; cut off at 1 they would crackle.
float soften(float sample)
{
    constexpr float Untouched = 0.8f, Rest = 1 - Untouched;
    const float loudness = std::abs(sample);
    if (loudness <= Untouched)
        return sample;
    // Loudness 1 becomes 0.8 + 0.2 * tanh(1) = 0.952. The curve leaves 0.8 with slope 1, so there
    // is no kink, and it never exceeds 1.
    return std::copysign(Untouched + Rest * std::tanh((loudness - Untouched) / Rest), sample);
}

} // namespace

void Mixer::remove(Voice& voice)
{
    letRunOut(voice);
    std::erase(m_voices, &voice);
}

// Must come before the voice is changed: advance() renders its next 240 samples from the state it
// still has. The position is put back afterwards, so only the tail remains of this.
void Mixer::letRunOut(Voice& voice)
{
    if (!m_isHeard)
        return;
    const Voice::Progress before = voice.now;
    std::array<Vec2, std::tuple_size_v<decltype(m_runningOut)>> rest{};
    advance(voice, std::ssize(rest), rest.data());
    voice.now = before;
    for (size_t i = 0; i < rest.size(); ++i)
        m_runningOut[i] += rest[i] * (1 - static_cast<float>(i) / static_cast<float>(rest.size()));
}

void Mixer::setPaused(bool isPaused)
{
    // Must precede the change of m_isPaused, since advance() gives nothing for voices that are
    // already paused.
    if (isPaused && !m_isPaused)
        for (Voice* voice : m_voices)
            if (!voice->ignoresPause)
                letRunOut(*voice);
    m_isPaused = isPaused;
}

void Mixer::showProgress()
{
    for (Voice* voice : m_voices)
        voice->seen = voice->now;
}

void Mixer::mix(std::span<Vec2> samples)
{
    const auto locked = lock();
    m_isHeard = true;
    const size_t old = std::min(samples.size(), m_runningOut.size());
    std::copy_n(m_runningOut.begin(), old, samples.begin());
    std::fill(samples.begin() + static_cast<ptrdiff_t>(old), samples.end(), Vec2(0));
    // The unplayed tail moves to the front. After 100 samples 140 remain and the last 100 become
    // zero; after 240 or more nothing is shifted and the whole array is cleared.
    std::fill(std::shift_left(m_runningOut.begin(), m_runningOut.end(), static_cast<ptrdiff_t>(old)),
        m_runningOut.end(), Vec2(0));
    for (Voice* voice : m_voices)
        advance(*voice, static_cast<int64_t>(samples.size()), samples.data());
    for (Vec2& sample : samples)
        sample = {soften(sample.x), soften(sample.y)};
    if (!m_isPaused)
        m_clock += static_cast<int64_t>(samples.size());
}

void Mixer::skip(int64_t samples)
{
    const auto locked = lock();
    m_isHeard = false;
    for (Voice* voice : m_voices)
        advance(*voice, samples, nullptr);
    if (!m_isPaused)
        m_clock += samples;
}

void Mixer::advance(Voice& voice, int64_t count, Vec2* samples)
{
    if (!voice.now.isPlaying || voice.isPaused || (m_isPaused && !voice.ignoresPause))
        return;
    // With startsAt 1000, clock 900 and 512 samples wanted, 100 stay silent and 412 are played.
    // The clock moves only after the voices, so it still shows the start of this block.
    const int64_t silent = std::max<int64_t>(voice.startsAt - m_clock, 0);
    if (silent >= count)
        return;
    count -= silent;
    const double step = static_cast<double>(voice.sound->rate()) / Rate;
    const auto length = static_cast<double>(voice.sound->samples());
    // Rounded up so that the position reaches the end: 10 samples left at 44100 Hz, a step of
    // 0.91875, make 10.88, thus 11.
    if (!voice.loops)
        count = std::min(count, static_cast<int64_t>(std::ceil((length - voice.now.position) / step)));
    if (samples && count > 0)
        addSamples(voice, {samples + silent, static_cast<size_t>(count)});
    voice.now.position += static_cast<double>(count) * step;
    if (voice.now.position < length)
        return;
    voice.now.isPlaying = voice.loops && length > 0;
    // A loop keeps what it overshot: 100.3 in a sound of 100 goes on at 0.3.
    voice.now.position = voice.now.isPlaying ? std::fmod(voice.now.position, length) : 0;
}

void Mixer::addSamples(Voice& voice, std::span<Vec2> samples)
{
    const double step = static_cast<double>(voice.sound->rate()) / Rate;
    const auto first = static_cast<int64_t>(voice.now.position);
    const double offset = voice.now.position - static_cast<double>(first);
    const double end = offset + static_cast<double>(samples.size()) * step;
    // From position 10.5 with step 0.5, four samples need six read ones, 9 to 14; the last is
    // near[3] at index 2.
    readAround(voice, first, static_cast<size_t>(end) + 4); // one more before, two behind
    const Vec2 volume = voice.ears * (voice.volume * (voice.group ? voice.group->factor : 1));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double at = offset + static_cast<double>(i) * step;
        const auto index = static_cast<size_t>(at);
        const Vec2* near = &m_read[index];
        samples[i] += volume
            * splineBetween(
                near[0], near[1], near[2], near[3], static_cast<float>(at - static_cast<double>(index)));
    }
}

/// Fills m_read from the sample before the first one on. Loops go on at their beginning, others are silent
/// outside.
void Mixer::readAround(const Voice& voice, int64_t first, size_t count)
{
    m_read.assign(count, Vec2(0));
    const int64_t length = voice.sound->samples();
    int64_t at = first - 1;
    for (size_t done = 0; done < count;) {
        if (voice.loops)
            at = (at % length + length) % length;
        else if (at >= length)
            return;
        if (at < 0) {
            ++at;
            ++done;
            continue;
        }
        const size_t part = std::min(count - done, static_cast<size_t>(length - at));
        voice.reader->read(at, std::span(m_read).subspan(done, part));
        done += part;
        at += static_cast<int64_t>(part);
    }
}

} // namespace eng
