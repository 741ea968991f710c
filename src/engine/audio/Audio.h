#pragma once

#include "engine/audio/Mixer.h"
#include "engine/types/Single.h"

#include <functional>
#include <map>
#include <string_view>

namespace eng {

/// All that can be heard. Without a sound device, and in tests, sounds take their time and stay silent. The
/// engine owns it and calls it in the frame's order.
class Audio : public Single<Audio> {
public:
    Audio() = default;
    ~Audio();

    /// From now on the system's sound device plays; without one everything stays as it is. Call it again when
    /// devices have come or gone: perhaps its own was lost.
    void openDevice();
    /// Hears in each frame what players would, as long as no device plays: for tools that measure it.
    using Listener = std::function<void(std::span<const Vec2> samples)>;
    void listen(Listener listener) { m_listener = std::move(listener); }
    void advance(); // step 1 of the frame

    /// Exact to the sample, for `AudioSource::playAt`; in seconds. It stands during the pause.
    double clock() const { return m_clock; }
    bool isPaused() const { return m_isPaused; }
    void setPaused(bool isPaused); // stops all sources in place, but those that ignore it

    /// A volume that all sources of the group share, from -80 (silent) to 0 decibels (as recorded).
    void setVolume(std::string_view group, float decibels);
    float volume(std::string_view group) const;

private:
    friend class AudioSource;
    SoundGroup& group(std::string_view name);

    Mixer m_mixer;
    std::map<std::string, SoundGroup, std::less<>> m_groups; // they stay where they are: voices point to them
    uint32_t m_device = 0;
    int64_t m_passed = 0; // samples since the start: without a device, sounds follow the frames
    Listener m_listener; // may be none
    std::vector<Vec2> m_heard; // by the listener, in this frame
    double m_clock = 0;
    bool m_isPaused = false;
};

} // namespace eng
