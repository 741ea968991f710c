#pragma once

#include "device/sound/AudioSystemSettings.h"
#include "engine/assets/Asset.h"
#include "engine/audio/AudioSource.h"
#include "engine/data/Random.h"

namespace Corvane {

/// Plays an action's clips one after the other, without a gap and without end. No clip comes twice in a row,
/// not even in the next playlist of the same action: they share `lastHeard` (its number; -1: none yet).
class Playlist {
public:
    /// The sources lie below the object.
    Playlist(const AudioActionSetup& setup, eng::Object& parent, int& lastHeard);
    ~Playlist();
    Playlist(const Playlist&) = delete;
    Playlist& operator=(const Playlist&) = delete;

    void Update();
    void Pause(bool pause);

private:
    struct Track {
        eng::Handle<eng::AudioSource> Source;
        const AudioClipSetup* Clip = nullptr;
        eng::Asset<eng::Sound> Sound;
        double StartsAt = 0, EndsAt = 0; // on the clock of all sounds
    };
    void ChooseNext(Track& track);
    void Plan(Track& track) const;

    const AudioActionSetup& m_Setup;
    Track m_Tracks[2]; // one is heard while the other one is prepared
    int m_Next = 0; // the track that takes the next clip, once it's over
    bool m_IsPreparing = false;
    int& m_LastHeard;
    int m_LastClipIndex; // that was chosen
    eng::Generator m_Chance; // its own: what is heard changes no battle
    double m_EndTime = 0; // of the last clip that was planned
    double m_NextTry = 0; // after a clip that couldn't be loaded
    double m_PausedTime = 0;
    bool m_Paused = false;
};

} // namespace Corvane
