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

/// Names the effects of certain moments, most of them of games that other scenes may hold. None: nothing is
/// seen.
class EffectOverlaySettingCollection final : public SettingsCollection<EffectOverlaySetting> {
    DESCRIBED(EffectOverlaySettingCollection, SettingsCollection<EffectOverlaySetting>)
public:
    FIELD(EffectOverlaySettingId, AfterShotUltimateShot);
    FIELD(EffectOverlaySettingId, AfterShotAmazingShot);
    FIELD(EffectOverlaySettingId, AfterShotGreatShot);
    FIELD(EffectOverlaySettingId, AfterShotNiceShot);
    FIELD(EffectOverlaySettingId, BeforeShotPower100More);
    FIELD(EffectOverlaySettingId, BeforeShotPower40Less);
    FIELD(EffectOverlaySettingId, BoardFullLastRow);
    FIELD(EffectOverlaySettingId, FinishMatchWin);
    FIELD(EffectOverlaySettingId, FinishMatchLose);
    FIELD(EffectOverlaySettingId, HazardBunker);
    FIELD(EffectOverlaySettingId, HazardWater);
    FIELD(EffectOverlaySettingId, Fairway);
    FIELD(EffectOverlaySettingId, HoleInOne);
    FIELD(EffectOverlaySettingId, HoleMinus3);
    FIELD(EffectOverlaySettingId, HoleMinus2);
    FIELD(EffectOverlaySettingId, HoleMinus1);
    FIELD(EffectOverlaySettingId, HolePar);
    FIELD(EffectOverlaySettingId, HolePlus1);
    FIELD(EffectOverlaySettingId, HolePlus2);
    FIELD(EffectOverlaySettingId, HolePlus3);
    FIELD(EffectOverlaySettingId, HolePlus4);
    FIELD(EffectOverlaySettingId, HolePlus5);
};

} // namespace Corvane
