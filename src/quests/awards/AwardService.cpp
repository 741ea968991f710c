#include "quests/awards/AwardService.h"

#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

namespace {

const RegisterService<AchievementService> Achievements;
const RegisterService<MedalService> Medals;

} // namespace

AwardService::Family AchievementService::GetFamily(IContext& context) const
{
    return {*context.Settings().Require<AchievementSettingCollection>(),
        *context.UserData().Require<AchievementUserData>()};
}

AwardService::Family MedalService::GetFamily(IContext& context) const
{
    return {
        *context.Settings().Require<MedalSettingCollection>(), *context.UserData().Require<MedalUserData>()};
}

void AwardService::OnStart(IContext& context)
{
    const Family family = GetFamily(context);
    m_AwardUserData = &family.Data;
    std::vector<Award>& awards = m_AwardUserData->Awards;
    m_Settings.clear();
    const auto order = [](const AwardSettingId& award) { return award->SortOrder; };
    const bool isOn = context.Settings().Require<AwardSettingCollection>()->m_AwardsEnabled;
    for (const AwardSettingId& id : family.Settings.GetAllSettingIds()) {
        const bool isWhole = id->Counts && !id->Tiers.empty(); // its author may still be at work
        if (!isOn || !id->AwardEnabled || !isWhole)
            continue;
        m_Settings.insert(std::ranges::upper_bound(m_Settings, id->SortOrder, {}, order), id);
        if (!m_AwardUserData->Find(id))
            awards.emplace_back(id);
    }
    Messages::Subscribe(DEED_DONE, {this, &AwardService::OnDeed});
}

/// Goals may ask each service how far the player is: all have started by now.
eng::Task<> AwardService::SetupBeforeActivate(const DependencyLocator&)
{
    Count([this](const GoalSettings& goal, int count) {
        return std::max(count, goal.OnActivate(0, Context())); // an old victory counts once
    });
    return eng::finished();
}

template <class NewCount> void AwardService::Count(const NewCount& newCount)
{
    bool hasChanged = false;
    for (const AwardSettingId& id : m_Settings) {
        Award& award = *m_AwardUserData->Find(id);
        if (const RewardLadder ladder = id->Ladder(); !award.IsOver(ladder))
            hasChanged |= award.SetCount(newCount(*id->Counts, award.Count()), ladder);
    }
    if (hasChanged)
        m_AwardUserData->MarkAsDirty();
}

void AwardService::OnDeed(const Deed& deed)
{
    Count([&](const GoalSettings& goal, int count) { return goal.OnDeed(count, deed, Context()); });
}

std::vector<const Award*> AwardService::GetAwards() const
{
    std::vector<const Award*> awards;
    for (const AwardSettingId& id : m_Settings)
        awards.push_back(m_AwardUserData->Find(id));
    return awards;
}

bool AwardService::CanSomethingBeClaimed() const
{
    return std::ranges::any_of(
        GetAwards(), [](const Award* award) { return award->CanClaim(award->Setting->Ladder()); });
}

std::optional<RewardInfo> AwardService::ClaimReward(const AwardSettingId& id)
{
    Award* award = m_AwardUserData->Find(id);
    const RewardStep* tier = award ? award->Claim(id->Ladder()) : nullptr;
    if (!tier)
        return {};
    m_AwardUserData->MarkAsDirty(); // the grant saves both
    return Service<IInventoryController>().ClaimReward(tier->Rewards, {"generator", "awards"});
}

} // namespace Corvane
