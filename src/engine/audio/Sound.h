#pragma once

#include "engine/base/Maths.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace eng {

/// Reads one sound for one listener; each has its own place in it. Under the mixer's lock.
class SoundReader {
public:
    virtual ~SoundReader() = default;
    /// The samples from that one on, left and right, -1..1; all of them lie within the sound.
    virtual void read(int64_t from, std::span<Vec2> samples) = 0;
};

/// A sound from data/sounds, WAV or Ogg Vorbis. Its samples are pairs: one for each ear.
class Sound {
public:
    Sound(int rate, int64_t samples)
        : m_rate(rate)
        , m_samples(samples)
    {
    }
    virtual ~Sound() = default;

    int rate() const { return m_rate; } // samples a second
    int64_t samples() const { return m_samples; }
    double seconds() const { return static_cast<double>(m_samples) / m_rate; }
    virtual std::shared_ptr<SoundReader> reader() const = 0; // ends before the sound

private:
    int m_rate;
    int64_t m_samples;
};

/// Short ones are unpacked at once, long ones while they play. `path` is what errors call it. Any thread.
std::shared_ptr<Sound> readSound(std::vector<uint8_t> bytes, const std::string& path);

} // namespace eng
