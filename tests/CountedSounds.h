/*
 * A sound service that plays nothing and numbers the valid requests.
 */
#pragma once

#include "device/ISoundService.h"

namespace Corvane {

/// Stands in for what players hear, and counts it.
struct CountedSounds final : ISoundService {
    CountedSounds() { Current = this; }
    // Leaves null, not the service that was current before.
    ~CountedSounds() override { Current = nullptr; }
    SoundId Play(const AudioActionSettingsId& action, SoundOf, float) override
    {
        // The first valid action gets id 1; an invalid one gets an empty id and isn't counted.
        return action.IsValid() ? SoundId{++Played} : SoundId();
    }
    void Stop(SoundId) override { }
    void KeepAlive(SoundId) override { }
    void ClearAudioActions() override { }
    eng::Subscription Silence() override { return {}; }
    eng::Subscription PlayMusic(const AudioActionSettingsId&) override { return {}; }

    uint32_t Played = 0;
};

} // namespace Corvane
