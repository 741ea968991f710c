#pragma once

#include "core/Lifecycle.h"
#include "device/ISoundService.h"
#include "device/sound/Playlist.h"
#include "framework/IGameState.h"

#include <unordered_map>

namespace Corvane {

/// Everything that is heard: sounds that features play, and the music of the scene that is shown. All of it
/// stands while nobody looks at the game.
class SoundService final : public ISoundService,
                           public IStarteableWithContext,
                           public IUpdateable,
                           public IGameState,
                           public ISceneState {
public:
    ~SoundService() override;
    void OnStart(IContext& context) override;
    void OnUpdate(float time) override;

    SoundId Play(const AudioActionSettingsId& action, SoundOf of, float side = 0) override;
    void Stop(SoundId sound) override;
    void KeepAlive(SoundId sound) override;
    void ClearAudioActions() override;
    eng::Subscription Silence() override;
    eng::Subscription PlayMusic(const AudioActionSettingsId& action) override;

    void OnAppGamePause(bool isPaused) override;
    void OnAppGameFocus(bool hasFocus) override;
    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery) override;
    void SceneDeActivated(IScene& scene) override;
    void PlayMusicOf(const SceneSettingId& scene);

private:
    /// A source and what it plays now.
    struct Playing {
        eng::Handle<eng::AudioSource> Source;
        const AudioActionSetup* Setup = nullptr; // none: it is free
        uint32_t Use = 0; // counts what it has played
        SoundOf Of = SoundOf::Game;
        float Side = 0;
        int64_t Frame = 0; // in which it was asked for
        bool HasBegun = false; // the clip is there
        float TimeLeft = 0; // of a loop, unless it is kept alive; seconds
    };
    /// A clip once played stays loaded: the next shot must not wait for it.
    struct LoadedClip {
        eng::Asset<eng::Sound> Load;
        eng::AssetRef<eng::Sound> Sound;
    };

    Playing* Find(SoundId sound);
    bool IsTwin(const AudioActionSetup& setup, SoundOf of, float side) const;
    Playing& TakeFree();
    void Begin(Playing& playing);
    void Advance(Playing& playing, float time);
    void End(Playing& playing);
    void SetGamePaused(bool isPaused);
    void ApplyPause() const;
    void ApplyMusic();

    const AudioSystemSettings* m_Settings = nullptr;
    eng::Handle<eng::Object> m_Sources;
    std::vector<Playing> m_Playing;
    std::unordered_map<const AudioClipSetup*, LoadedClip> m_Clips;
    bool m_IsGamePaused = false; // its speed is 0
    bool m_IsAppPaused = false, m_HasFocus = true;
    std::shared_ptr<int> m_Silences = std::make_shared<int>(0); // how many live; they may outlive the service

    AudioActionSettingsId m_Music; // that is heard
    SceneSettingId m_Scene; // that is shown; none between two: what was heard last goes on
    const SceneMusicSettings* m_SceneMusic = nullptr; // none: it's silent there
    using Requests = std::vector<std::pair<int, AudioActionSettingsId>>; // each with a number of its own
    std::shared_ptr<Requests> m_Requests = std::make_shared<Requests>(); // they may outlive the service
    int m_RequestCount = 0;
    std::unordered_map<AudioActionSettingsId, std::unique_ptr<Playlist>> m_Playlists; // paused ones too
    std::unordered_map<AudioActionSettingsId, int> m_LastClips; // of all playlists since the start
};

} // namespace Corvane
