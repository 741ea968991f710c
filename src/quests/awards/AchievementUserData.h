#pragma once

#include "quests/awards/AwardSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// How far the player is with one award.
class Award {
    DESCRIBED(Award)
    FIELD(AwardSettingId, A);
    FIELD(eng::Int4, D) { 0 }; // tier, progress, how much of that was rewarded, how often the last tier was

public:
    Award() = default;
    explicit Award(const AwardSettingId& setting)
        : A(setting)
    {
    }

    const AwardSettingId& SettingId() const { return A; }
    int TierIndex() const { return std::clamp(D.x, 0, static_cast<int>(A->Tiers.size()) - 1); }
    const AwardTierInfo& Tier() const { return A->Tiers.at(static_cast<size_t>(TierIndex())); }
    bool IsCompleted() const { return A->IsOneTime && D.w > 0; }
    int Progress() const { return D.y; }
    bool SetProgress(int progress); // false: it stays, for it only grows
    eng::Int2 GetCurrentProgress() const; // within the tier, and its goal
    bool HasRewardToClaim() const;
    void CountClaim(); // goes on to the next tier

private:
    int64_t NextValue() const; // of what is measured
};

class AchievementUserData final : public DataModule {
    DESCRIBED(AchievementUserData, DataModule)
public:
    FIELD(std::vector<Award>, AD);

    SavedSlot Slot() const override { return {"Achievs", 1}; }
};

} // namespace Corvane
