#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// An effect, and how many copies of it battles keep ready.
class ParticleSetting final : public SettingObject {
    DESCRIBED(ParticleSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, Template);
    FIELD(eng::AssetAddress, LowTemplate); // for slow devices; may be none
    FIELD(int, CacheAllocationCount) = 2;
};

class ParticleSettingCollection final : public SettingsCollection<ParticleSetting> {
    DESCRIBED(ParticleSettingCollection, SettingsCollection<ParticleSetting>)
};

} // namespace Corvane
