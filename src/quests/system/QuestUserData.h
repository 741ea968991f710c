#pragma once

#include "core/Count.h"
#include "core/Deadline.h"
#include "inventory/ClaimedSteps.h"
#include "quests/system/QuestSystemSettings.h"
#include "userdata/DataModule.h"

namespace Corvane {

ENUMERATION(QuestStatus, Ready, Done, Claimed)

/// How far one goal of a quest is.
struct GoalData {
    DESCRIBED(GoalData)
    FIELD(ShortId, SettingsId); // among the goals of its quest
    FIELD(Corvane::Count, Target) = 0; // as it was when the player got the quest
    FIELD(Corvane::Count, Count) = 0; // stays once it has reached the target

    bool IsDone() const { return Count >= Target; }
    float Progress() const { return IsDone() ? 1 : static_cast<float>(Count) / static_cast<float>(Target); }
};

/// A quest that the player has or had, in this period.
class Quest {
    DESCRIBED(Quest)
    FIELD(QuestStatus, m_Status) = QuestStatus::Ready;
    FIELD(QuestSettingsId, m_SettingsId);
    FIELD(QuestSystemGroupSettingId, m_GroupId);
    FIELD(std::vector<GoalData>, m_GoalData);
    FIELD(std::vector<GoalData>, m_SleepingGoals); // those that only other settings have

public:
    Quest() = default;
    Quest(const QuestSettings& settings, const QuestSystemGroupSetting& group);

    QuestStatus Status() const { return m_Status; }
    const QuestSettingsId& SettingsId() const { return m_SettingsId; }
    /// Otherwise only another version of the game has it: there it would be paid again if it were forgotten.
    bool IsKnown() const { return m_SettingsId.IsKnown() && m_GroupId.IsKnown(); }
    const QuestSystemGroupSettingId& GroupId() const { return m_GroupId; }
    const std::vector<GoalData>& Goals() const { return m_GoalData; }
    const GoalSettings* SettingsOf(const GoalData& goal) const; // none: other settings have it
    float Progress() const; // of all goals together

    /// Gives new counts to the goals that are still open; false when all stay as they were. With the last
    /// goal the quest is done.
    template <class NewCount> bool Count(const NewCount& newCount)
    {
        bool hasChanged = false;
        for (GoalData& goal : m_GoalData)
            if (const GoalSettings* settings = goal.IsDone() ? nullptr : SettingsOf(goal))
                hasChanged |= SetCount(goal, newCount(*settings, goal.Count));
        return FinishIfDone() || hasChanged;
    }
    void SetClaimed() { m_Status = QuestStatus::Claimed; }
    void FitGoals(); // after designers have changed them

private:
    static bool SetCount(GoalData& goal, int count);
    bool FinishIfDone();
};

/// How far a vendor is in its period.
struct VendorData {
    DESCRIBED(VendorData)
    FIELD(QuestSystemVendorSettingId, VendorId);
    FIELD(eng::DateTime, StartTime); // of the period, by the player's clock
    FIELD(Deadline, ResetTime);
    FIELD(eng::DateTime, LastUniqueDay); // that was counted
    FIELD(Count, UniqueDays) = 0;
    FIELD(ClaimedSteps<StepPlaces>, ClaimedRewards); // of the big ones
    FIELD(bool, IsAllFinished) = false; // all was claimed that there is
    FIELD(bool, HasDoneByLateClock) = false; // a quest, while no server told the time

    VendorData() = default;
    explicit VendorData(const QuestSystemVendorSettingId& id)
        : VendorId(id)
    {
    }
};

/// The player's quests and periods.
class QuestUserData final : public DataModule {
    DESCRIBED(QuestUserData, DataModule)
    FIELD(std::vector<Quest>, m_Quests);
    FIELD(std::vector<VendorData>, m_Vendors);
    FIELD(eng::DateTime, m_LastDay); // on which the player played
    FIELD(Count, m_DaysInARow) = 0; // up to that one

public:
    SavedSlot Slot() const override { return {"Quest", 1}; }

    std::vector<Quest>& Quests() { return m_Quests; }
    const std::vector<Quest>& Quests() const { return m_Quests; }
    Quest* Find(const QuestSettingsId& quest); // before one of the same settings that isn't known
    /// One for each quest that designers want and the group hasn't yet.
    void AddMissingQuests(const QuestSystemGroupSetting& group);
    void RemoveQuests(const QuestSystemGroupSettingId& group);
    void FitSettings(); // after designers have changed them

    /// How many days in a row the player has played, today included; 0: today has been counted before.
    int BeginDay(eng::DateTime today);
    int GetDaysInARow() const { return m_DaysInARow; }

    VendorData& Vendor(const QuestSystemVendorSettingId& id); // a new one when it's missing
    VendorData GetVendor(const QuestSystemVendorSettingId& id) const; // the same, but not kept
};

} // namespace Corvane
