#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "settings/GuidReference.h"

namespace Corvane {

/// Names a sound that was started. Keep it as long as you like; 0: nothing plays.
struct SoundId {
    uint32_t Value = 0;
};

enum class SoundOf {
    Game, // stands while the game's speed is 0, and ends with the battle
    Interface,
};

/// Plays what the audio settings call an action. Calls for a sound that has ended do nothing.
class ISoundService : public virtual Locatable {
public:
    /// An empty id, or one without settings, plays nothing. `side` is where it comes from, from -1, the left,
    /// to 1.
    virtual SoundId Play(const AudioActionSettingsId& action, SoundOf of = SoundOf::Game, float side = 0) = 0;
    virtual void Stop(SoundId sound) = 0;
    virtual void KeepAlive(SoundId sound) = 0; // looping ones end unless they hear this in every round
    virtual void ClearAudioActions() = 0; // all sounds of the game: the battle is left
    /// Everything stands, with the music, while the answer lives: something else is heard now.
    virtual eng::Subscription Silence() = 0;
    /// Music in place of the scene's, while the answer lives. The last one that was asked for is heard.
    virtual eng::Subscription PlayMusic(const AudioActionSettingsId& action) = 0;

    /// For buttons and effects, which know no services. None before the game has started.
    static inline ISoundService* Current = nullptr;
    static SoundId PlayNow(const AudioActionSettingsId& action, SoundOf of)
    {
        return Current && action.IsValid() ? Current->Play(action, of) : SoundId();
    }
};

} // namespace Corvane
