#pragma once

#include "quests/awards/AwardSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// How far the player is with one award.
struct Award : LadderProgress {
    DESCRIBED(Award, LadderProgress)
    FIELD(AwardSettingId, A);

    Award() = default;
    explicit Award(const AwardSettingId& setting)
        : A(setting)
    {
    }
};

class AchievementUserData final : public DataModule {
    DESCRIBED(AchievementUserData, DataModule)
public:
    FIELD(std::vector<Award>, AD);

    SavedSlot Slot() const override { return {"Achievs", 1}; }
};

} // namespace Corvane
