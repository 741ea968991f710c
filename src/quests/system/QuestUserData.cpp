#include "quests/system/QuestUserData.h"

#include "core/RanAhead.h"

namespace Corvane {

bool Quest::SetCount(GoalData& goal, int count)
{
    const int reached = std::min<int>(count, goal.Target);
    return std::exchange(goal.Count, reached) != reached;
}

Quest::Quest(const QuestSettings& settings, const QuestSystemGroupSetting& group)
    : m_SettingsId(settings)
    , m_GroupId(group)
{
    FitGoals();
}

const GoalSettings* Quest::SettingsOf(const GoalData& goal) const
{
    const auto& goals = m_SettingsId->Goals;
    const auto found = std::ranges::find(goals, goal.SettingsId, &GoalSettings::ID);
    return found == goals.end() ? nullptr : found->get();
}

/// Goals that were dropped wait aside, those that follow their settings get new targets; a quest that loses
/// all of them begins anew.
void Quest::FitGoals()
{
    const auto move = [this](std::vector<GoalData>& from, std::vector<GoalData>& to, bool areKnown) {
        std::erase_if(from, [&](const GoalData& goal) {
            const bool moves = (SettingsOf(goal) != nullptr) == areKnown;
            if (moves)
                to.push_back(goal);
            return moves;
        });
    };
    move(m_SleepingGoals, m_GoalData, true);
    move(m_GoalData, m_SleepingGoals, false);
    if (m_GoalData.empty())
        for (const auto& goal : m_SettingsId->Goals)
            m_GoalData.push_back({goal->ID, goal->Target(), 0});
    for (GoalData& goal : m_GoalData)
        if (const GoalSettings* settings = goal.IsDone() ? nullptr : SettingsOf(goal);
            settings && settings->FollowsSettings) {
            goal.Target = settings->Target();
            SetCount(goal, goal.Count);
        }
}

float Quest::Progress() const
{
    float sum = 0;
    for (const GoalData& goal : m_GoalData)
        sum += goal.Progress();
    return m_GoalData.empty() ? 0 : sum / static_cast<float>(m_GoalData.size());
}

bool Quest::FinishIfDone()
{
    if (Status() != QuestStatus::Ready || m_GoalData.empty()
        || !std::ranges::all_of(m_GoalData, &GoalData::IsDone))
        return false;
    m_Status = QuestStatus::Done;
    return true;
}

// --- the module

Quest* QuestUserData::Find(const QuestSettingsId& id)
{
    Quest* unknown = nullptr;
    for (Quest& quest : m_Quests)
        if (quest.SettingsId() == id) {
            if (quest.IsKnown())
                return &quest;
            unknown = &quest;
        }
    return unknown;
}

void QuestUserData::AddMissingQuests(const QuestSystemGroupSetting& group)
{
    for (const QuestSettingsId& quest : group.GetAllSettingIds()) {
        const Quest* saved = Find(quest);
        if (quest->m_QuestEnabled && !(saved && saved->IsKnown()))
            m_Quests.emplace_back(*quest, group);
    }
    MarkAsDirty();
}

void QuestUserData::RemoveQuests(const QuestSystemGroupSettingId& group)
{
    std::erase_if(m_Quests, [&](const Quest& quest) { return quest.GroupId() == group; });
    MarkAsDirty();
}

void QuestUserData::FitSettings()
{
    for (Quest& quest : m_Quests)
        if (quest.IsKnown())
            quest.FitGoals();
}

int QuestUserData::BeginDay(eng::DateTime today)
{
    if (const eng::TimeSpan ahead = RanAhead(m_LastDay, today); ahead != eng::TimeSpan()) {
        m_LastDay = m_LastDay - ahead;
        MarkAsDirty();
    }
    const eng::DateTime last = m_LastDay;
    if (today <= last)
        return 0;
    m_DaysInARow = today - last == eng::TimeSpan::ofDays(1) ? m_DaysInARow + 1 : 1;
    m_LastDay = today;
    MarkAsDirty();
    return m_DaysInARow;
}

VendorData& QuestUserData::Vendor(const QuestSystemVendorSettingId& id)
{
    const auto vendor = std::ranges::find(m_Vendors, id, &VendorData::VendorId);
    if (vendor != m_Vendors.end())
        return *vendor;
    MarkAsDirty();
    return m_Vendors.emplace_back(id);
}

VendorData QuestUserData::GetVendor(const QuestSystemVendorSettingId& id) const
{
    const auto vendor = std::ranges::find(m_Vendors, id, &VendorData::VendorId);
    return vendor == m_Vendors.end() ? VendorData(id) : *vendor;
}

} // namespace Corvane
