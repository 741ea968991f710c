#pragma once

#include "ui/UiIds.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

/// The sceneries that code opens by itself; players reach the others by buttons that name them.
class GameScenerySettingCollection final : public ScenerySettingCollection {
    DESCRIBED(GameScenerySettingCollection, ScenerySettingCollection)
public:
    FIELD(ScenerySettingId, FirstScenery); // shown when the game has started
    FIELD(ScenerySettingId, MainScenery); // the hub, to which all ways lead back
    FIELD(ScenerySettingId, CardUnlockedScenery);
    FIELD(ScenerySettingId, StageInfoScenery);
    FIELD(ScenerySettingId, TooltipScenery);
    FIELD(ScenerySettingId, ItemReward);
    FIELD(ScenerySettingId, GemRefine);
    FIELD(ScenerySettingId, InfoScreen);
    FIELD(ScenerySettingId, CharacterGemItemEquipScreen);
    FIELD(ScenerySettingId, ConfirmDefaultButtonsScenery);
    FIELD(ScenerySettingId,
        CountdownScreen); // before a battle goes on that the player had left for another app
    FIELD(ScenerySettingId, m_UpgradeUnitScenery);
};

} // namespace Corvane
