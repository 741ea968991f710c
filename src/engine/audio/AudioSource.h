#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/audio/Mixer.h"
#include "engine/objects/Object.h"

namespace eng {

/// Plays one sound at a time; where its object stands makes no difference. Switched off, it stops.
class AudioSource final : public Component {
    DESCRIBED(AudioSource, Component)
    FIELD(AssetRef<Sound>, m_sound, storedAs("sound")); // may be none
    FIELD(float, m_volume, storedAs("volume")) = 1;
    FIELD(float, m_side, storedAs("side")) = 0; // -1: only the left ear hears it, 1: only the right one
    FIELD(bool, m_loops, storedAs("loops")) = false;
    FIELD(std::string, m_group, storedAs("group")); // whose volume it shares; empty: none
    FIELD(bool, m_ignoresPause, storedAs("ignoresPause")) = false; // the pause of all sounds

public:
    ~AudioSource() override;

    const AssetRef<Sound>& sound() const { return m_sound; }
    void setSound(const AssetRef<Sound>& sound); // stops the one before
    float volume() const { return m_volume; }
    void setVolume(float volume);
    float side() const { return m_side; }
    void setSide(float side);
    bool loops() const { return m_loops; }
    void setLoops(bool loops);
    void setGroup(std::string_view group);
    void setIgnoresPause(bool ignores);

    double position() const; // seconds
    void setPosition(double seconds); // now, or where it begins next

    void play(); // one that plays begins anew
    void playAt(double clock); // when Audio's clock shows that time
    void stop();
    void pause();
    void resume();
    bool isPlaying() const { return m_voice.seen.isPlaying && !m_voice.isPaused; }

    void afterReading() { applySettings(); }

protected:
    void disabled() override { stop(); }

private:
    void begin(int64_t sample);
    void applySettings();
    const SoundGroup* findGroup() const;
    void putSettings(const SoundGroup* group); // under the lock

    Voice m_voice;
    bool m_isKnown = false; // to the mixer
};

/// Stands for the player's ears. All sounds are heard as they are mixed, so its place makes no difference.
class AudioListener final : public Component {
    DESCRIBED(AudioListener, Component)
};

} // namespace eng
