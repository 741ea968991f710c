#include "quests/system/QuestSystemService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "quests/system/QuestMessages.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<QuestSystemService> Registered;

} // namespace

void QuestSystemService::OnStart(IContext& context)
{
    constexpr size_t LongRun = 2048;
    m_RunDeeds.reserve(LongRun); // battles should allocate nothing
    UserData<QuestUserData>().FitSettings();
    Messages::Subscribe(DEED_DONE, {this, &QuestSystemService::OnDeed});
    const auto& vendors = *context.Settings().Require<QuestSystemVendorSettingCollection>();
    for (size_t i = 0; i < vendors.GetChildCount(); ++i)
        m_Vendors.push_back(std::make_unique<QuestVendor>(vendors[i], context, Changed));
}

QuestVendor& QuestSystemService::GetVendor(const QuestSystemVendorSettingId& id) const
{
    for (const auto& vendor : m_Vendors)
        if (vendor->Settings().GetGuid() == id.GetGuid())
            return *vendor;
    throw eng::Error(eng::ErrorKind::Argument, id.ToString() + " gives no quests out");
}

std::vector<const Quest*> QuestSystemService::GetQuests(
    const std::vector<QuestSystemVendorSettingId>& vendors) const
{
    std::vector<const Quest*> quests;
    for (const QuestSystemVendorSettingId& id : vendors) {
        const QuestVendor& vendor = GetVendor(id);
        if (!vendor.IsActive())
            continue;
        std::erase_if(quests, [](const Quest* quest) { return quest->Status() == QuestStatus::Claimed; });
        const std::vector<const Quest*> own = vendor.GetQuests();
        quests.insert(quests.begin(), own.begin(), own.end());
    }
    return quests;
}

std::optional<RewardInfo> QuestSystemService::ClaimReward(const QuestSettingsId& quest)
{
    for (const auto& vendor : m_Vendors)
        if (auto reward = vendor->ClaimReward(quest))
            return reward;
    return {};
}

int QuestSystemService::GetClaimableCount() const
{
    int count = 0;
    for (const auto& vendor : m_Vendors)
        if (!vendor->Settings().IsPartOfEvent)
            count += vendor->GetClaimableCount();
    return count;
}

void QuestSystemService::OnDeed(const Deed& deed)
{
    if (m_KeepsDeeds)
        m_RunDeeds.push_back(deed);
    for (const auto& vendor : m_Vendors)
        vendor->OnDeed(deed);
}

void QuestSystemService::ChangeGameplayState(bool gameplayRunning)
{
    BetweenRuns::ChangeGameplayState(gameplayRunning);
    m_KeepsDeeds |= gameplayRunning;
}

void QuestSystemService::CountDay() const
{
    if (const int inARow = UserData<QuestUserData>().BeginDay(Service<ITimeService>().Now().date()))
        Messages::Publish(QuestMessages::DAY_PLAYED, inARow);
}

void QuestSystemService::UpdateBetweenRuns()
{
    CountDay();
    m_KeepsDeeds = false; // the update brings new ones, and goes through these
    for (const auto& vendor : m_Vendors)
        vendor->Update(m_RunDeeds);
    m_RunDeeds.clear();
}

} // namespace Corvane
