#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// Where an effect plays on the screen.
ENUMERATION(EffectUIAnchor, CenterAnchor, TopAnchor, BottomAnchor)

/// A short animation over the screen, such as a word of praise.
class EffectOverlaySetting final : public SettingObject {
    DESCRIBED(EffectOverlaySetting, SettingObject)
public:
    /// Its root has an AnimationHandler, whose default clip is the effect.
    FIELD(eng::AssetAddress, m_Template);
    FIELD(EffectUIAnchor, m_Anchor) = EffectUIAnchor::CenterAnchor;
};

using EffectOverlaySettingId = SettingsID<EffectOverlaySetting>;

class EffectOverlaySettingCollection final : public SettingsCollection<EffectOverlaySetting> {
    DESCRIBED(EffectOverlaySettingCollection, SettingsCollection<EffectOverlaySetting>)
};

} // namespace Corvane
