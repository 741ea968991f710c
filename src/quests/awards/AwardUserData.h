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

    bool IsHidden() const // secret, and nothing of it is reached yet
    {
        const RewardLadder ladder = A->Ladder();
        return A->IsSecret && StepIndex(ladder) == 0 && !IsOver(ladder) && !CanClaim(ladder);
    }
};

class AwardUserData : public DataModule {
    DESCRIBED(AwardUserData, DataModule)
public:
    FIELD(std::vector<Award>, AD);

    Award* Find(const AwardSettingId& award)
    {
        const auto found = std::ranges::find(AD, award, &Award::A);
        return found == AD.end() ? nullptr : &*found;
    }
};

class AchievementUserData final : public AwardUserData {
    DESCRIBED(AchievementUserData, AwardUserData)
public:
    SavedSlot Slot() const override { return {"Achievs", 1}; }
};

class MedalUserData final : public AwardUserData {
    DESCRIBED(MedalUserData, AwardUserData)
public:
    SavedSlot Slot() const override { return {"Medals", 1}; }
};

} // namespace Corvane
