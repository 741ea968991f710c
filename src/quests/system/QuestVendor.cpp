#include "quests/system/QuestVendor.h"

#include "framework/IContext.h"
#include "framework/ITimeCondition.h"
#include "inventory/IInventoryController.h"
#include "quests/system/QuestMessages.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

QuestVendor::QuestVendor(
    const QuestSystemVendorSetting& settings, IContext& context, const eng::Notice<>& changed)
    : m_Settings(settings)
    , m_Context(context)
    , m_Inventory(context.Service<IInventoryController>())
    , m_TimeService(context.Service<TimeService>())
    , m_Data(*context.UserData().Require<QuestUserData>())
    , m_Changed(changed)
{
}

// --- goals

template <class Which, class NewCount>
void QuestVendor::CountGoals(const Which& which, const NewCount& newCount)
{
    std::vector<QuestSettingsId> done; // told once all have counted
    bool hasChanged = false;
    for (Quest& quest : m_Data.Quests()) {
        if (quest.Status() != QuestStatus::Ready || !which(quest) || !quest.IsKnown()
            || !quest.Count(newCount))
            continue;
        hasChanged = true;
        if (quest.Status() == QuestStatus::Done)
            done.push_back(quest.SettingsId());
    }
    if (!hasChanged)
        return;
    m_Data.MarkAsDirty(); // saved with what the deed has changed, or after the battle
    if (!done.empty() && !m_TimeService.HasServerTime())
        m_Data.Vendor(m_Settings).HasDoneByLateClock = true;
    m_Changed.tell();
    for (const QuestSettingsId& quest : done)
        Messages::Publish(QuestMessages::QUEST_FINISHED, quest);
}

void QuestVendor::OnDeed(const Deed& deed)
{
    CountGoals([this](const Quest& quest) { return IsOpen(quest.GroupId()); },
        [&](const GoalSettings& goal, int count) { return goal.OnDeed(count, deed, m_Context); });
}

// --- periods

void QuestVendor::Update(std::span<const Deed> runDeeds)
{
    const bool wasActive = std::exchange(m_IsActive, IsTrue(m_Settings.ActivationCondition.get(), m_Context));
    if (!m_IsActive) {
        m_OpenGroups.clear();
        if (wasActive)
            m_Changed.tell();
        return;
    }
    const bool isNewPeriod = BeginPeriodIfDue();
    if (isNewPeriod) { // by design: what was done and not collected ends with its period
        m_OpenGroups.clear();
        for (const QuestSystemGroupSettingId& group : m_Settings.QuestGroups)
            m_Data.RemoveQuests(group);
    }
    if (isNewPeriod || !wasActive) {
        for (const QuestSystemGroupSettingId& group : m_Settings.QuestGroups)
            m_Data.AddMissingQuests(*group);
        OpenGroups(runDeeds);
        m_Data.Save();
        m_Changed.tell();
    } else {
        OpenGroups(runDeeds);
        MarkIfAllFinished();
    }
}

bool QuestVendor::BeginPeriodIfDue()
{
    const eng::DateTime now = m_TimeService.Now();
    const auto periodAt
        = [this](eng::DateTime time) { return PeriodOf(m_Settings.TimeCondition.get(), time, m_Context); };
    const VendorData last = m_Data.GetVendor(m_Settings);
    if (!last.ResetTime.IsOver(now, periodAt(now + Journey).End)) {
        if (now.date() > last.LastUniqueDay)
            CountDay(now.date());
        if (m_TimeService.HasServerTime() && last.HasDoneByLateClock)
            m_Data.Vendor(m_Settings).HasDoneByLateClock = false;
        return false;
    }
    const ITimeCondition::Window period = periodAt(now);
    if (period.Prolongs(last.StartTime, last.ResetTime)) {
        m_Data.Vendor(m_Settings).ResetTime = period.End;
        return false;
    }
    if (m_TimeService.HasServerTime() && last.HasDoneByLateClock)
        HandOutDone();
    if (m_Settings.ResetCurrencyInInventoryOnStart)
        TakeCurrency();
    VendorData& data = m_Data.Vendor(m_Settings) = VendorData(m_Settings);
    data.StartTime = period.Start;
    data.ResetTime = period.End;
    CountDay(now.date());
    return true;
}

void QuestVendor::CountDay(eng::DateTime today) const
{
    VendorData& data = m_Data.Vendor(m_Settings);
    data.UniqueDays += 1;
    data.LastUniqueDay = today;
    m_Data.MarkAsDirty();
    Messages::Publish(QuestMessages::VENDOR_LOGIN_UNIQUE_DAYS, m_Settings, data.UniqueDays);
}

void QuestVendor::OpenGroups(std::span<const Deed> runDeeds)
{
    for (const QuestSystemGroupSettingId& group : m_Settings.QuestGroups) {
        if (IsOpen(group) || !IsTrue(group->ActivationCondition.get(), m_Context))
            continue;
        m_OpenGroups.push_back(group);
        CountGoals([&](const Quest& quest) { return quest.GroupId() == group; },
            [&](const GoalSettings& goal, int before) {
                int count = goal.OnActivate(before, m_Context); // what it finds includes this battle
                if (count == before)
                    for (const Deed& deed : runDeeds)
                        count = goal.OnDeed(count, deed, m_Context);
                return count;
            });
    }
}

/// The period ends sooner than its timer promised: without a server's time the clock stood while the game was
/// closed.
void QuestVendor::HandOutDone()
{
    for (Quest& quest : m_Data.Quests()) {
        if (quest.Status() != QuestStatus::Done || !quest.IsKnown()
            || std::ranges::find(m_Settings.QuestGroups, quest.GroupId()) == m_Settings.QuestGroups.end())
            continue;
        quest.SetClaimed();
        m_Inventory.ClaimReward(quest.SettingsId()->Rewards, quest.GroupId()->InventorySource);
    }
    for (size_t i = 0; i < m_Settings.Rewards.size(); ++i)
        if (m_Data.Vendor(m_Settings).ClaimedRewards.Claim(i, IsEarned(i)))
            m_Inventory.ClaimReward(m_Settings.Rewards[i].Rewards, m_Settings.InventorySource);
}

void QuestVendor::TakeCurrency()
{
    if (!m_Settings.BigRewardCurrency.IsEmpty())
        if (const ItemPointer item
            = m_Inventory.GetFirstItemByID(ItemSettingsID(m_Settings.BigRewardCurrency.GetGuid())))
            m_Inventory.Consume(item->ItemUID(), item->GetCount());
}

/// Every quest claimed, also those of groups that aren't open yet, and every big reward taken.
void QuestVendor::MarkIfAllFinished()
{
    VendorData& data = m_Data.Vendor(m_Settings);
    for (size_t i = 0; i < m_Settings.Rewards.size(); ++i)
        if (!IsBigRewardClaimed(i))
            return;
    const bool isAllClaimed = std::ranges::all_of(m_Data.Quests(), [this](const Quest& quest) {
        return quest.Status() == QuestStatus::Claimed || !quest.IsKnown()
            || std::ranges::find(m_Settings.QuestGroups, quest.GroupId()) == m_Settings.QuestGroups.end();
    });
    if (isAllClaimed && !std::exchange(data.IsAllFinished, true))
        m_Data.Save();
}

eng::DateTime QuestVendor::GetResetTime() const
{
    return m_Data.GetVendor(m_Settings).ResetTime;
}

// --- quests

std::vector<const Quest*> QuestVendor::GetQuests() const
{
    std::vector<const Quest*> quests;
    for (const QuestSystemGroupSettingId& group : m_OpenGroups)
        for (const Quest& quest : m_Data.Quests())
            if (quest.GroupId() == group && quest.IsKnown())
                quests.push_back(&quest);
    return quests;
}

std::optional<RewardInfo> QuestVendor::ClaimReward(const QuestSettingsId& id)
{
    Quest* quest = m_Data.Find(id);
    if (!quest || quest->Status() != QuestStatus::Done || !IsOpen(quest->GroupId()))
        return {};
    quest->SetClaimed();
    m_Data.MarkAsDirty();
    const InventorySource source = quest->GroupId()->InventorySource;
    RewardInfo reward = m_Inventory.ClaimReward(quest->SettingsId()->Rewards, source);
    MarkIfAllFinished();
    m_Changed.tell();
    return reward;
}

// --- big rewards

bool QuestVendor::IsBigRewardClaimed(size_t index) const
{
    return !m_IsActive || m_Data.GetVendor(m_Settings).ClaimedRewards.IsClaimed(index);
}

bool QuestVendor::IsEarned(size_t bigReward) const
{
    const ItemSettingsID currency(m_Settings.BigRewardCurrency.GetGuid());
    return m_IsActive && m_Settings.Bar().IsReached(bigReward, m_Inventory.GetItemsCountByID(currency));
}

bool QuestVendor::CanClaimBigReward(size_t index) const
{
    return m_Data.GetVendor(m_Settings).ClaimedRewards.CanClaim(index, IsEarned(index));
}

std::optional<RewardInfo> QuestVendor::ClaimBigReward(size_t index)
{
    if (!m_Data.Vendor(m_Settings).ClaimedRewards.Claim(index, IsEarned(index)))
        return {};
    m_Data.MarkAsDirty();
    RewardInfo reward
        = m_Inventory.ClaimReward(m_Settings.Rewards[index].Rewards, m_Settings.InventorySource);
    MarkIfAllFinished();
    m_Changed.tell();
    return reward;
}

int QuestVendor::GetClaimableCount() const
{
    auto count = std::ranges::count(GetQuests(), QuestStatus::Done, &Quest::Status);
    for (size_t i = 0; i < m_Settings.Rewards.size(); ++i)
        count += CanClaimBigReward(i);
    return static_cast<int>(count);
}

} // namespace Corvane
