#pragma once

#include "quests/awards/AwardSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// How far the player is with one award.
struct Award : LadderProgress {
    DESCRIBED(Award, LadderProgress)
    FIELD(AwardSettingId, Setting, eng::storedAs("A"));
    FIELD(bool, IsBehindNewTier, eng::storedAs("m_IntroductoryTierMigrated"))
        = false; // and hasn't had that one

    Award() = default;
    explicit Award(const AwardSettingId& setting)
        : Setting(setting)
    {
    }

    bool IsHidden() const // secret, and nothing of it is reached yet
    {
        const RewardLadder ladder = Setting->Ladder();
        return Setting->IsSecret && TimesRewarded() == 0 && !CanClaim(ladder);
    }
};

class AwardUserData : public DataModule {
    DESCRIBED(AwardUserData, DataModule)
public:
    /// Also of awards that only another version of the game has: there they would be paid again.
    FIELD(std::vector<Award>, Awards, eng::storedAs("AD"));

    Award* Find(const AwardSettingId& award)
    {
        const auto found = std::ranges::find(Awards, award, &Award::Setting);
        return found == Awards.end() ? nullptr : &*found;
    }
};

class AchievementUserData final : public AwardUserData {
    DESCRIBED(AchievementUserData, AwardUserData)
public:
    SavedSlot Slot() const override { return {"Achievs", 1}; }

    /// Once, after a tier was put in front of its others.
    void MigratePrependedTier(const AwardSettingId& id)
    {
        Award* award = id.IsValid() ? Find(id) : nullptr;
        const bool isTouched = award && (award->Count() > 0 || award->TimesRewarded() > 0);
        if (!isTouched || award->IsBehindNewTier || !award->KeepPlaceBehindNewStep(id->Ladder()))
            return;
        award->IsBehindNewTier = true;
        MarkAsDirty();
    }
};

class MedalUserData final : public AwardUserData {
    DESCRIBED(MedalUserData, AwardUserData)
public:
    SavedSlot Slot() const override { return {"Medals", 1}; }
};

} // namespace Corvane
