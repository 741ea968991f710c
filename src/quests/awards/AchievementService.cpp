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
    std::erase_if(awards, [](const Award& award) { return !award.A.IsValid(Report::Silent); });
    for (const AwardSettingId& id :
        context.Settings().Require<AchievementSettingCollection>()->GetAllSettingIds())
        if (std::ranges::find(awards, id, &Award::A) == awards.end())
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
        if (const RewardLadder ladder = award.A->Ladder(); award.A->AwardEnabled && !award.IsOver(ladder))
            hasChanged |= award.SetCount(newCount(*award.A->Counts, award.Count()), ladder);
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
            awards.push_back(&*std::ranges::find(m_AwardUserData->AD, id, &Award::A));
    return awards;
}

bool AchievementService::CanSomethingBeClaimed() const
{
    return std::ranges::any_of(
        GetAwards(), [](const Award* award) { return award->CanClaim(award->A->Ladder()); });
}

std::optional<RewardInfo> AchievementService::ClaimReward(const AwardSettingId& id)
{
    const auto award = std::ranges::find(m_AwardUserData->AD, id, &Award::A);
    const RewardStep* tier = award == m_AwardUserData->AD.end() ? nullptr : award->Claim(id->Ladder());
    if (!tier)
        return {};
    m_AwardUserData->MarkAsDirty();
    return m_InventoryController->ClaimReward(tier->Rewards, {"generator", "awards"});
}

} // namespace Corvane
