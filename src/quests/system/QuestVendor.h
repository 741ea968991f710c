#pragma once

#include "inventory/RewardInfo.h"
#include "quests/system/QuestUserData.h"

#include <optional>
#include <span>

namespace Corvane {

class IContext;
class IInventoryController;
class TimeService;
struct Deed;

/// Gives the quests of one vendor out, watches them, and takes them back when the next period begins. While
/// the vendor is closed they wait.
class QuestVendor {
public:
    /// `changed` hears of new counts, quests and periods.
    QuestVendor(const QuestSystemVendorSetting& settings, IContext& context, const eng::Notice<>& changed);

    const QuestSystemVendorSetting& Settings() const { return m_Settings; }
    /// A period may have ended, or a condition may hold by now. Quests that open with a battle's end count
    /// what was done in it.
    void Update(std::span<const Deed> runDeeds);
    void OnDeed(const Deed& deed);

    bool IsActive() const { return m_IsActive; }
    eng::DateTime GetResetTime() const; // by the player's clock; the largest time: never
    /// Those of all open groups, in order. They stay valid until the next call of Update.
    std::vector<const Quest*> GetQuests() const;
    int GetClaimableCount() const; // of quests and big rewards

    /// None: the quest isn't done, or its reward was taken.
    std::optional<RewardInfo> ClaimReward(const QuestSettingsId& quest);

    // By their places in the settings.
    bool IsBigRewardClaimed(size_t index) const;
    bool CanClaimBigReward(size_t index) const;
    std::optional<RewardInfo> ClaimBigReward(size_t index);

private:
    bool BeginPeriodIfDue();
    void CountDay(eng::DateTime today) const;
    void OpenGroups(std::span<const Deed> runDeeds);
    void HandOutDone();
    void TakeCurrency();
    bool IsEarned(size_t bigReward) const;
    template <class Which, class NewCount> void CountGoals(const Which& which, const NewCount& newCount);
    void MarkIfAllFinished();
    bool IsOpen(const QuestSystemGroupSettingId& group) const
    {
        return std::ranges::find(m_OpenGroups, group) != m_OpenGroups.end();
    }

    const QuestSystemVendorSetting& m_Settings;
    IContext& m_Context;
    IInventoryController& m_Inventory;
    const TimeService& m_TimeService;
    QuestUserData& m_Data;
    const eng::Notice<>& m_Changed;
    std::vector<QuestSystemGroupSettingId> m_OpenGroups; // whose quests are watched
    bool m_IsActive = false;
};

} // namespace Corvane
