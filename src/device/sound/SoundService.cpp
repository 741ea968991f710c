/*
 * Plays sounds from a pool of sources, and music through playlists. Play takes a place in the pool
 * and Begin starts its clip, at once or, while that still loads, from a later OnUpdate; Advance
 * then watches for the end and frees the place. Music follows from the requests and the current
 * scene, which ApplyMusic compares with what is heard. There are two kinds of pause: one for all
 * audio, and one for the game's sounds alone while time stands still.
 */
#include "device/sound/SoundService.h"

#include "engine/app/App.h"
#include "engine/audio/Audio.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/scenes/IScene.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<AudioActionSetup> Shares(NumberRange::Share, {"MasterVolume"});
const CheckedNumbers<AudioClipSetup> SharesOfClips(NumberRange::Share, {"Volume", "StartPos", "EndPos"});
const RegisterService<SoundService> Registered;

// Leaves 64 places. Use 5 of place 3 becomes 5 * 64 + 3 = 323.
constexpr uint32_t PlaceBits = 6; // of a SoundId; the others count the uses of that place

} // namespace

SoundService::~SoundService()
{
    // Another service may have taken over the pointer by now.
    if (Current == this)
        Current = nullptr;
}

void SoundService::OnStart(IContext& context)
{
    Current = this;
    m_HasFocus = eng::App::current().hasFocus();
    m_Settings = context.Settings().Require<AudioSystemSettings>();
    m_Sources = &eng::create("Sounds");
    eng::keep(*m_Sources);
}

void SoundService::OnUpdate(float time)
{
    ApplyPause();
    SetGamePaused(eng::Time::current().scale() == 0);
    // Sounds that stand with the game are left out, so that a loop's time doesn't run down
    // meanwhile.
    for (Playing& playing : m_Playing)
        if (playing.Setup && !(m_IsGamePaused && playing.Of == SoundOf::Game))
            Advance(playing, playing.Of == SoundOf::Game ? time : eng::realFrameTime());
    // Comes before the playlists' updates, so a new one begins to load in the same frame.
    ApplyMusic();
    for (const auto& [action, playlist] : m_Playlists)
        playlist->Update();
}

SoundId SoundService::Play(const AudioActionSettingsId& action, SoundOf of, float side)
{
    // Before OnStart there are no settings, and nothing plays.
    const AudioActionSetup* setup = m_Settings && action.IsValid() ? m_Settings->GetAction(action) : nullptr;
    if (!setup || !m_Sources)
        return {};
    if ((m_IsAppPaused || !m_HasFocus) && !setup->Loop)
        return {}; // a battle behind other windows would make up for all of it at once
    if (IsTwin(*setup, of, side))
        return {}; // a shot that strikes two at once would only be twice as loud
    Playing& playing = TakeFree();
    playing.Setup = setup;
    playing.Of = of;
    playing.Side = side;
    playing.Frame = eng::Time::current().frame();
    playing.HasBegun = false;
    // Makes ids from earlier uses of this place invalid. As the first use is 1, a fresh place
    // doesn't yield the id 0, which Find rejects.
    ++playing.Use;
    // May end it again at once if the clip failed to load; the id returned then finds nothing.
    Begin(playing);
    return {playing.Use << PlaceBits | static_cast<uint32_t>(&playing - m_Playing.data())};
}

void SoundService::Stop(SoundId sound)
{
    if (Playing* playing = Find(sound))
        End(*playing);
}

void SoundService::KeepAlive(SoundId sound)
{
    Playing* playing = Find(sound);
    // Grants a loop one more clip length: with a clip of 2 seconds, the next call must come within
    // 2 seconds. Before it has begun there is no sound to ask for its length; Begin sets the time
    // itself.
    if (playing && playing->HasBegun)
        playing->TimeLeft = static_cast<float>(playing->Source->sound()->seconds());
}

void SoundService::ClearAudioActions()
{
    // Sounds of the interface play on.
    for (Playing& playing : m_Playing)
        if (playing.Setup && playing.Of == SoundOf::Game)
            End(playing);
}

SoundService::Playing* SoundService::Find(SoundId sound)
{
    const size_t place = sound.Value & ((1u << PlaceBits) - 1);
    if (sound.Value == 0 || place >= m_Playing.size())
        return nullptr;
    Playing& playing = m_Playing[place];
    // Since `place` equals the low bits, the XOR clears them and leaves the shifted use: 323 ^ 3 =
    // 320 = 5 << 6.
    return playing.Setup && playing.Use << PlaceBits == (sound.Value ^ place) ? &playing : nullptr;
}

/// The same has begun in this frame, on the same side. Loops are kept alive one by one.
bool SoundService::IsTwin(const AudioActionSetup& setup, SoundOf of, float side) const
{
    return !setup.Loop && std::ranges::any_of(m_Playing, [&](const Playing& playing) {
        // Setups are compared by address, as GetAction returns pointers into the settings. A sound
        // that has ended has no setup and doesn't count.
        return playing.Setup == &setup && playing.Of == of && playing.Side == side
            && playing.Frame == eng::Time::current().frame();
    });
}

SoundService::Playing& SoundService::TakeFree()
{
    const auto isFree = [](const Playing& playing) { return !playing.Setup; };
    auto free = std::find_if(m_Playing.begin(), m_Playing.end(), isFree);
    if (free == m_Playing.end()) {
        if (m_Playing.size() == 1u << PlaceBits) { // nobody hears one of so many
            // Play then raises the use, so whoever held the old sound can't stop the new one by
            // mistake.
            End(m_Playing.front());
            return m_Playing.front();
        }
        // May move all places in memory: don't hold a reference to one across this call. Ids hold
        // the index and stay good.
        free = m_Playing.emplace(free);
        free->Source = &eng::create("Sound", m_Sources.get()).add<eng::AudioSource>();
    }
    return *free;
}

void SoundService::Begin(Playing& playing)
{
    const AudioActionSetup& setup = *playing.Setup;
    const AudioClipSetup& clip = setup.Clips.front();
    // Creates an empty entry at the first use; all later sounds with this clip share it.
    LoadedClip& loaded = m_Clips[&clip];
    if (loaded.Load.state() == eng::AssetState::Empty)
        loaded.Load = eng::load<eng::Sound>(clip.AudioClipSource);
    // The place stays taken, and Advance calls again with each update.
    if (loaded.Load.state() == eng::AssetState::Running)
        return;
    if (!loaded.Load) {
        loaded = {}; // the next one tries again
        End(playing);
        return;
    }
    if (!loaded.Sound)
        loaded.Sound = loaded.Load.reference();
    eng::AudioSource& source = *playing.Source;
    source.setSound(loaded.Sound.share()); // without its address: nothing to allocate
    source.setGroup(eng::nameOf(setup.SourceGroup));
    source.setVolume(std::clamp(clip.Volume, 0.f, 1.f) * std::clamp(setup.MasterVolume, 0.f, 1.f));
    source.setSide(playing.Side);
    source.setLoops(setup.Loop);
    source.setPosition(loaded.Sound->seconds() * clip.StartPos);
    source.play();
    playing.HasBegun = true;
    // The whole clip, even if only a part of it is played. Only loops use it up.
    playing.TimeLeft = static_cast<float>(loaded.Sound->seconds());
    // The clip may arrive during a pause. SetGamePaused has passed this sound by, as it hadn't
    // begun, but will resume it.
    if (m_IsGamePaused && playing.Of == SoundOf::Game)
        source.pause();
}

void SoundService::Advance(Playing& playing, float time)
{
    if (!playing.HasBegun) {
        Begin(playing);
        return;
    }
    // The clip ran out by itself, or its source is gone.
    if (!playing.Source || !playing.Source->isPlaying()) {
        End(playing);
        return;
    }
    const AudioClipSetup& clip = playing.Setup->Clips.front();
    const double seconds = playing.Source->sound()->seconds();
    // Of 4 seconds with an EndPos of 0.5, the end is at 2. It is looked at once per update, so a
    // little more may be heard.
    const bool isBehindEnd = playing.Source->position() >= seconds * clip.EndPos;
    if (playing.Setup->Loop) {
        playing.TimeLeft -= time;
        if (playing.TimeLeft < 0)
            End(playing);
        else if (isBehindEnd)
            playing.Source->setPosition(seconds * clip.StartPos);
    } else if (isBehindEnd) {
        End(playing);
    }
}

void SoundService::End(Playing& playing)
{
    // This alone frees the place and makes its id invalid; the source stays for the next sound.
    playing.Setup = nullptr;
    if (playing.Source)
        playing.Source->stop();
}

void SoundService::SetGamePaused(bool isPaused)
{
    // OnUpdate calls this every time, but only a change may reach the sources.
    if (m_IsGamePaused == isPaused)
        return;
    m_IsGamePaused = isPaused;
    for (const Playing& playing : m_Playing)
        if (playing.Setup && playing.HasBegun && playing.Of == SoundOf::Game)
            isPaused ? playing.Source->pause() : playing.Source->resume();
}

void SoundService::OnAppGamePause(bool isPaused)
{
    m_IsAppPaused = isPaused;
    ApplyPause();
}

void SoundService::OnAppGameFocus(bool hasFocus)
{
    m_HasFocus = hasFocus;
    ApplyPause();
}

eng::Subscription SoundService::Silence()
{
    ++*m_Silences;
    ApplyPause();
    // Counted, so that with two silences the end of one leaves the other in force. The lambda
    // holds the counter, not the service.
    return eng::Subscription([silences = m_Silences] { --*silences; }); // heard with the next update
}

void SoundService::ApplyPause() const
{
    // Worked out anew from all three reasons, so the end of one can't lift the pause that another
    // still needs.
    eng::Audio::current().setPaused(m_IsAppPaused || !m_HasFocus || *m_Silences > 0);
}

void SoundService::SceneActivated(IScene& scene, const DependencyLocator&)
{
    PlayMusicOf(scene.GetSceneId());
}

void SoundService::SceneDeActivated(IScene& scene)
{
    // If the next scene was activated first, m_Scene already names that one and must stay.
    if (scene.GetSceneId() == m_Scene)
        m_Scene = {}; // otherwise a loading scene covers the change
}

void SoundService::PlayMusicOf(const SceneSettingId& scene)
{
    m_SceneMusic = m_Settings ? m_Settings->GetMusic(scene) : nullptr;
    m_Scene = scene;
    ApplyMusic();
}

eng::Subscription SoundService::PlayMusic(const AudioActionSettingsId& action)
{
    // The number tells two requests for the same action apart, so each subscription removes just
    // its own. The latest counts: when it goes, the one before is heard again.
    m_Requests->emplace_back(++m_RequestCount, action);
    return eng::Subscription([requests = m_Requests, number = m_RequestCount] { // heard with the next update
        std::erase_if(*requests, [number](const auto& request) { return request.first == number; });
    });
}

void SoundService::ApplyMusic()
{
    // Requests go before the scene's music; with neither, the empty id stands for silence.
    const bool isAsked = !m_Requests->empty();
    const AudioActionSettingsId action = isAsked ? m_Requests->back().second
        : m_SceneMusic                           ? m_SceneMusic->Action
                                                 : AudioActionSettingsId();
    // Between two scenes nothing is changed, so requests wait as well.
    if (m_Scene.IsEmpty())
        return;
    // Before the next question: a page may have begun this music, and only paused the others.
    if (!isAsked && m_SceneMusic && m_SceneMusic->OnDeactivate == AudioActionDeactivateEvent::Stop)
        std::erase_if(m_Playlists, [&](const auto& playlist) { return playlist.first != action; });
    if (action == m_Music)
        return;
    // There is none after silence, or when Stop has just removed it above.
    if (const auto before = m_Playlists.find(m_Music); before != m_Playlists.end())
        before->second->Pause(true);
    // Set even if the action can't be played, so that it isn't looked up again with each update.
    m_Music = action;
    // A paused playlist goes on where it stood. A new one holds a reference to its number in
    // m_LastClips, which stays valid as that map grows.
    if (const auto paused = m_Playlists.find(action); paused != m_Playlists.end())
        paused->second->Pause(false);
    else if (const AudioActionSetup* setup = m_Settings->GetAction(action))
        m_Playlists.emplace(action,
            std::make_unique<Playlist>(
                *setup, *m_Sources, m_LastClips.try_emplace(action, -1).first->second));
}

} // namespace Corvane
