#pragma once

#include "engine/assets/AssetRef.h"
#include "framework/scenes/SceneIds.h"
#include "settings/GuidReference.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// Whose volume the player sets.
ENUMERATION(OptionsAudioGroup, Sound, Music)

/// A recording from data/sounds, or a part of it.
struct AudioClipSetup {
    DESCRIBED(AudioClipSetup)
    FIELD(eng::AssetAddress, AudioClipSource);
    FIELD(float, Volume) = 1; // 0..1
    FIELD(float, StartPos) = 0; // these two are fractions of its length
    FIELD(float, EndPos) = 1;
};

/// What everybody else plays by its id.
struct AudioActionSetup {
    DESCRIBED(AudioActionSetup)
    FIELD(GuidRefRecord, m_ID); // by which settings and templates name it
    FIELD(bool, ActionEnabled) = true;
    FIELD(std::vector<AudioClipSetup>, Clips); // music plays all of them, a sound the first
    FIELD(float, MasterVolume) = 1; // 0..1
    FIELD(bool, Loop) = false; // for sounds: as long as somebody keeps it alive
    FIELD(OptionsAudioGroup, SourceGroup) = OptionsAudioGroup::Sound;
};

ENUMERATION(AudioActionDeactivateEvent, Stop, Pause)

struct SceneMusicSettings {
    DESCRIBED(SceneMusicSettings)
    FIELD(AudioActionSettingsId, Action);
    FIELD(std::vector<SceneSettingId>, Scenes);
    /// What becomes of the music before, when one of these scenes is entered.
    FIELD(AudioActionDeactivateEvent, OnDeactivate) = AudioActionDeactivateEvent::Pause;
};

/// All that can be heard: data/settings/Audio.json.
class AudioSystemSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(AudioSystemSettings, SettingObject)
public:
    FIELD(std::vector<AudioActionSetup>, Actions);
    FIELD(std::vector<SceneMusicSettings>, m_SceneMusicSettings); // the first that names a scene counts
    FIELD(AudioActionSettingsId, UpgradeSound); // whenever the player makes something better

    /// None for an unknown id, and for what is switched off or has no clips.
    const AudioActionSetup* GetAction(const AudioActionSettingsId& id) const
    {
        for (const AudioActionSetup& action : Actions)
            if (action.m_ID.GetGuid() == id.Id)
                return action.ActionEnabled && !action.Clips.empty() ? &action : nullptr;
        return nullptr;
    }
    const SceneMusicSettings* GetMusic(const SceneSettingId& scene) const // none: it's silent there
    {
        for (const SceneMusicSettings& music : m_SceneMusicSettings)
            if (std::find(music.Scenes.begin(), music.Scenes.end(), scene) != music.Scenes.end())
                return &music;
        return nullptr;
    }
};

} // namespace Corvane
