#pragma once

#include "quests/StatisticsSetting.h"

namespace Corvane {

/// What the player has done in all this time.
class IStatisticService : public virtual Locatable {
public:
    virtual float GetData(StatisticsCategory category) const = 0; // seconds for the play time; -1: unknown
};

} // namespace Corvane
