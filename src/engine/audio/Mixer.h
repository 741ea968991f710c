#pragma once

#include "engine/audio/Sound.h"

#include <array>
#include <mutex>

namespace eng {

/// Sources whose volume the player sets together.
struct SoundGroup {
    float decibels = 0;
    float factor = 1;
};

/// One source on the way to the ear. Whoever changes it holds the mixer's lock.
struct Voice {
    struct Progress {
        bool isPlaying = false;
        double position = 0; // in samples of the sound
    };
    std::shared_ptr<const Sound> sound;
    std::shared_ptr<SoundReader> reader;
    const SoundGroup* group = nullptr; // none: full volume
    float volume = 1;
    Vec2 ears{1}; // the share that each hears, the left one first
    bool loops = false, ignoresPause = false;
    bool isPaused = false;
    int64_t startsAt = 0; // sample of the clock
    Progress now;
    Progress seen; // as of this frame's start: what the main thread reads without the lock
};

/// Adds up all voices. It stands still by itself: the sound device's thread asks it for samples, or without a
/// device the frame tells it how much time has passed.
class Mixer {
public:
    static constexpr int Rate = 48000;

    std::unique_lock<std::mutex> lock() { return std::unique_lock(m_mutex); }
    // --- under the lock
    void add(Voice& voice) { m_voices.push_back(&voice); }
    void remove(Voice& voice);
    /// Before a voice stops, pauses or jumps: the wave that it is in runs out by itself. Cut off, it would
    /// click.
    void letRunOut(Voice& voice);
    int64_t clock() const { return m_clock; } // samples; it stands during the pause
    bool isPaused() const { return m_isPaused; }
    void setPaused(bool isPaused);
    void showProgress(); // to the main thread

    // --- these take the lock themselves
    void mix(std::span<Vec2> samples);
    void skip(int64_t samples); // as if they had been heard

private:
    void advance(Voice& voice, int64_t count, Vec2* samples);
    void addSamples(Voice& voice, std::span<Vec2> samples);
    void readAround(const Voice& voice, int64_t first, size_t count);

    std::mutex m_mutex;
    std::vector<Voice*> m_voices;
    std::vector<Vec2> m_read;
    /// What is still to be heard of voices that have stopped: 5 ms.
    std::array<Vec2, Rate / 200> m_runningOut{};
    int64_t m_clock = 0;
    bool m_isHeard = false; // somebody asks for samples
    bool m_isPaused = false;
};

} // namespace eng
