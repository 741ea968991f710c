#pragma once

#include "engine/assets/AssetRef.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

ENUMERATION(StatisticsCategory, BATTLE_WIN, ENEMY_KILLED, CASTLES_DEFENDED, COINS_EARNED, BASIC_CHEST,
    SILVER_CHEST, GOLDEN_CHEST, EXPERIENCES, QUESTS_FINISHED, EVENTS_FINISHED, PLAY_TIME)
ENUMERATION(StatisticsDataType, INTEGER, OUT_OFF, TIME)

/// One line of the profile's statistics.
class StatisticsSetting final : public SettingObject {
    DESCRIBED(StatisticsSetting, SettingObject)
public:
    FIELD(Corvane::StatisticsCategory, StatisticsCategory) = Corvane::StatisticsCategory::BATTLE_WIN;
    FIELD(Corvane::StatisticsDataType, StatisticsDataType) = Corvane::StatisticsDataType::INTEGER;
    FIELD(eng::AssetAddress, Icon);
    FIELD(LocalizedTermId, StatName);
    FIELD(LocalizedTermId, m_Description); // {0}: the value
};

class StatisticsSettingCollection final : public SettingsCollection<StatisticsSetting> {
    DESCRIBED(StatisticsSettingCollection, SettingsCollection<StatisticsSetting>)
};

} // namespace Corvane
