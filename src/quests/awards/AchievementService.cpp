#include "quests/awards/AchievementService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

namespace {

const RegisterService<AchievementService> Registered;

} // namespace

void AchievementService::Initialize(IContext& context)
{
    m_Context = &context;
    m_InventoryController = context.Services().Require<IInventoryController>();
}

void AchievementService::OnStart(IContext& context)
{
    m_AwardUserData = context.UserData().Require<AchievementUserData>();
    std::vector<Award>& awards = m_AwardUserData->AD;
    std::erase_if(awards, [](const Award& award) { return !award.SettingId().IsValid(Report::Silent); });
    for (const AwardSettingId& id :
        context.Settings().Require<AchievementSettingCollection>()->GetAllSettingIds())
        if (std::ranges::find(awards, id, &Award::SettingId) == awards.end())
            awards.emplace_back(id);
    Count([&](const GoalSettings& goal, int count) { return goal.OnActivate(count, context); });
    Messages::Subscribe(DEED_DONE, {this, &AchievementService::OnDeed});
}

void AchievementService::OnFinish(IContext&)
{
    Messages::Unsubscribe(DEED_DONE, {this, &AchievementService::OnDeed});
}

template <class NewCount> void AchievementService::Count(const NewCount& newCount)
{
    bool hasChanged = false;
    for (Award& award : m_AwardUserData->AD)
        if (award.SettingId()->AwardEnabled)
            hasChanged |= award.SetProgress(newCount(*award.SettingId()->Counts, award.Progress()));
    if (hasChanged)
        m_AwardUserData->MarkAsDirty();
}

void AchievementService::OnDeed(const Deed& deed)
{
    Count([&](const GoalSettings& goal, int count) { return goal.OnDeed(count, deed, *m_Context); });
}

std::vector<const Award*> AchievementService::GetAwards() const
{
    std::vector<const Award*> awards;
    for (const AwardSettingId& id :
        m_Context->Settings().Require<AchievementSettingCollection>()->GetAllSettingIds())
        if (id->AwardEnabled)
            awards.push_back(&*std::ranges::find(m_AwardUserData->AD, id, &Award::SettingId));
    return awards;
}

bool AchievementService::CanSomethingBeClaimed() const
{
    return std::ranges::any_of(GetAwards(), &Award::HasRewardToClaim);
}

std::optional<RewardInfo> AchievementService::ClaimReward(const AwardSettingId& id)
{
    const auto award = std::ranges::find(m_AwardUserData->AD, id, &Award::SettingId);
    if (award == m_AwardUserData->AD.end() || !award->HasRewardToClaim())
        return {};
    const ItemList& rewards = award->Tier().Rewards;
    award->CountClaim();
    m_AwardUserData->MarkAsDirty(); // the grant saves both
    return m_InventoryController->ClaimReward(rewards, SaveUser::Now, {"generator", "awards"});
}

} // namespace Corvane
