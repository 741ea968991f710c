/*
 * Makes the dungeon's floors easy by changing the loaded settings, which has to be done again in
 * each new game.
 */
#include "play/EasyDungeon.h"

#include "castle/campaign/CastleSetting.h"
#include "designer/GameData.h"
#include "events/dungeon/DungeonEventSetting.h"

namespace Corvane {

EventeryEventSettingId EasyDungeon::Event()
{
    return Named<EventeryEventSettingId>("Eventery/Events/Hollow Depths");
}

void EasyDungeon::Make()
{
    auto& event = dynamic_cast<DungeonEventSetting&>(Change(Event()));
    event.m_DungeonPowerCalculator.m_PlayerPowerMultiplier = 0;
    // One wave per floor is all that is left below, so the boss has to come in the first.
    event.m_BossSpawnInWave = 1;
    Change(event.LocationId).CommonGlobalAttributes.CalculatedAttributes.clear();
    const auto easy = Named<StageSettingId>("Gameplay/Castles/Stages/01 Wheat Fields");
    for (const StageSettingId& floor : event.LocationId->Stages)
        Change(floor->SpawnPreset).Waves = {easy->SpawnPreset->Waves.front()};
}

} // namespace Corvane
