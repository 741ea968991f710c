#include "offers/spending/UniqueOffersTypeSetting.h"

#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<UniqueOffersTypeSetting> Signed(NumberRange::AnySign, {"m_CalendarPriority"});
const OwnMembers<UniqueOffersTypeSetting> Own{"m_InventorySource"};
const CheckedClass<UniqueOffersTypeSetting> Checked([](const UniqueOffersTypeSetting& offer) {
    Mistakes mistakes;
    if (!dynamic_cast<const ITimeCondition*>(offer.DurationCondition.get()))
        mistakes.emplace_back("has no DurationCondition that names a time");
    if (offer.GetStepCount(UniqueOfferData()) == 0)
        mistakes.emplace_back("has nothing to claim: its m_CycleingGroups, or its m_Steps, are missing");
    for (const UniqueOfferGroup& group : offer.m_CycleingGroups)
        for (const SegmentationRewardEntry& segment : group.m_SegmentationRewards)
            if (segment.m_Steps.size() > 64)
                mistakes.emplace_back("has more steps than can be saved");
    return mistakes;
});

} // namespace

RewardState UniqueOffersTypeSetting::GetStepState(
    const UniqueOfferData& data, size_t step, eng::DateTime) const
{
    return data.m_Claimed.GetState(step, IsStepReached(data, step));
}

bool UniqueOffersTypeSetting::HasRewardsToClaim(const UniqueOfferData& data, eng::DateTime now) const
{
    for (size_t step = 0; step < GetStepCount(data); ++step)
        if (GetStepState(data, step, now) == RewardState::ReadyToClaim)
            return true;
    return HasKnownItems(data.m_UnclaimedRewards);
}

bool UniqueOffersTypeSetting::IsAllClaimed(const UniqueOfferData& data) const
{
    for (size_t step = 0; step < GetStepCount(data); ++step)
        if (!data.m_Claimed.IsClaimed(step))
            return false;
    return data.m_UnclaimedRewards.empty();
}

const RewardSteps& UniqueOffersTypeSetting::GetSteps(const UniqueOfferData& data) const
{
    static const RewardSteps none;
    if (m_CycleingGroups.empty())
        return none;
    const size_t group
        = m_DoesCycleAfterCompletion ? static_cast<size_t>(data.m_Round.Group) % m_CycleingGroups.size() : 0;
    const std::vector<SegmentationRewardEntry>& segments = m_CycleingGroups[group].m_SegmentationRewards;
    const auto segment = static_cast<size_t>(std::max(data.m_Round.Segment, 0));
    return segments.empty() ? none : segments[segment < segments.size() ? segment : 0].m_Steps;
}

void UniqueOffersTypeSetting::ChooseSegment(UniqueOfferData& data, IContext& context) const
{
    data.m_Round.Segment = 0;
    if (m_CycleingGroups.empty())
        return;
    const size_t group = static_cast<size_t>(data.m_Round.Group) % m_CycleingGroups.size();
    const std::vector<SegmentationRewardEntry>& segments = m_CycleingGroups[group].m_SegmentationRewards;
    for (size_t i = 0; i < segments.size(); ++i)
        if (segments[i].m_Condition && IsTrue(segments[i].m_Condition.get(), context))
            data.m_Round.Segment = static_cast<int>(i);
}

ITimeCondition::Window UniqueOffersTypeSetting::GetWindow(Moment now) const
{
    return dynamic_cast<const ITimeCondition&>(*DurationCondition).GetWindow(now.Now, now.Context);
}

void UniqueOffersTypeSetting::SetTimes(UniqueOfferData& data, Moment now) const
{
    const ITimeCondition::Window window = GetWindow(now);
    data.m_StartTime = window.Start;
    data.m_EndTime = window.End;
}

bool UniqueOffersTypeSetting::Prolong(UniqueOfferData& data, Moment now) const
{
    const ITimeCondition::Window window = GetWindow(now);
    const bool isLonger = window.Prolongs(data.m_StartTime, data.m_EndTime);
    if (isLonger)
        data.m_EndTime = window.End;
    return isLonger;
}

} // namespace Corvane
