#pragma once

#include "core/Lifecycle.h"

namespace Corvane {

class CommonData;

/// How loud the player wants music and sounds, each 0..1.
class OptionsService final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;

    float GetMusicState() const;
    float GetSoundState() const;
    void SetMusicState(float volume); // heard at once, kept with `SaveChanges`
    void SetSoundState(float volume);
    void SaveChanges();

private:
    CommonData* m_CommonData = nullptr;
};

} // namespace Corvane
