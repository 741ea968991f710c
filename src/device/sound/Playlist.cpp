/*
 * Lets two sources take turns, so that a clip can be loaded and planned while the one before it
 * still plays. Update drives it: it has ChooseNext begin to load a clip, looks in again until that
 * is there, then fixes the start on the audio clock and hands it to Plan. So the joins don't hang
 * on the frame rate.
 */
#include "device/sound/Playlist.h"

#include "engine/audio/Audio.h"

namespace Corvane {

namespace {

double Now()
{
    return eng::Audio::current().clock();
}

} // namespace

Playlist::Playlist(const AudioActionSetup& setup, eng::Object& parent, int& lastHeard)
    : m_Setup(setup)
    , m_LastHeard(lastHeard)
    , m_LastClipIndex(lastHeard)
    , m_Chance(static_cast<uint32_t>(eng::visualRandom().bits()))
{
    for (Track& track : m_Tracks) {
        track.Source = &eng::create(setup.m_ID.Name, &parent).add<eng::AudioSource>();
        track.Source->setGroup(eng::nameOf(setup.SourceGroup));
    }
}

Playlist::~Playlist()
{
    // A source may have gone before, together with its parent.
    for (const Track& track : m_Tracks)
        if (track.Source)
            eng::destroy(&track.Source->object());
}

void Playlist::Update()
{
    if (m_Paused || !m_Tracks[0].Source || !m_Tracks[1].Source)
        return;
    const double now = Now();
    for (Track& track : m_Tracks) {
        if (track.Source->isPlaying() && now >= track.EndsAt)
            track.Source->stop(); // by itself it would play on behind its end position
        // Written only while a clip is due, so one that was merely chosen doesn't count for the
        // next playlist.
        if (now >= track.StartsAt && now < track.EndsAt)
            m_LastHeard = static_cast<int>(track.Clip - m_Setup.Clips.data());
    }
    Track& next = m_Tracks[m_Next];
    // At the start both tracks have an EndsAt of 0 and are filled one after the other; later a
    // track waits until its own clip is over.
    if (!m_IsPreparing && now >= std::max(next.EndsAt, m_NextTry))
        ChooseNext(next);
    if (!m_IsPreparing || next.Sound.state() == eng::AssetState::Running)
        return;
    m_IsPreparing = false;
    // m_Next stays, so the same track tries again after the pause.
    if (!next.Sound) {
        constexpr double Pause = 10; // perhaps none of them can be loaded
        m_NextTry = now + Pause;
        return;
    }
    m_Next ^= 1;
    constexpr double Moment = 0.1; // so that the first one has begun to play when it is due
    // With an m_EndTime of 30 and now at 12 it starts at 30; if loading took until 31, at 31.1.
    next.StartsAt = std::max(m_EndTime, now + Moment);
    m_EndTime = next.EndsAt
        = next.StartsAt + next.Sound->seconds() * (next.Clip->EndPos - next.Clip->StartPos);
    next.Source->setSound(next.Sound.reference());
    next.Source->setVolume(
        std::clamp(next.Clip->Volume, 0.f, 1.f) * std::clamp(m_Setup.MasterVolume, 0.f, 1.f));
    Plan(next);
}

void Playlist::Pause(bool pause)
{
    if (m_Paused == pause)
        return;
    m_Paused = pause;
    if (pause)
        m_PausedTime = Now();
    // About 0 when the pause begins. Paused at 100 and resumed at 130, all planned times move by
    // 30.
    const double shift = Now() - m_PausedTime;
    m_EndTime += shift;
    for (Track& track : m_Tracks) {
        if (!track.Source || track.EndsAt == 0)
            continue;
        // A clip that was only planned can't just be resumed: its source still has the old start
        // time.
        const bool wasHeard = track.StartsAt <= m_PausedTime;
        track.StartsAt += shift;
        track.EndsAt += shift;
        if (pause)
            track.Source->pause();
        else if (wasHeard)
            track.Source->resume();
        else
            Plan(track);
    }
}

void Playlist::ChooseNext(Track& track)
{
    const int count = static_cast<int>(m_Setup.Clips.size());
    // Of 4 clips with 2 as the last, the draw of 0 to 2 gives 3, 0 or 1, but not 2 again.
    m_LastClipIndex = m_LastClipIndex < 0 ? m_Chance.range(0, count)
                                          : (m_LastClipIndex + 1 + m_Chance.range(0, count - 1)) % count;
    track.Source->stop();
    // Marks the track as unplanned: Pause skips it, and Update doesn't take it for heard.
    track.EndsAt = 0;
    track.Clip = &m_Setup.Clips[static_cast<size_t>(m_LastClipIndex)];
    track.Sound = eng::load<eng::Sound>(track.Clip->AudioClipSource);
    m_IsPreparing = true;
}

void Playlist::Plan(Track& track) const
{
    track.Source->stop();
    track.Source->setPosition(track.Sound->seconds() * track.Clip->StartPos);
    track.Source->playAt(track.StartsAt);
}

} // namespace Corvane
