#include "inventory/RewardLadder.h"

#include <algorithm>

namespace Corvane {

float RewardLadder::Fill(int count) const
{
    int before = 0;
    for (size_t i = 0; i < Steps.size(); ++i) {
        if (count < Steps[i].Goal) {
            const float part
                = static_cast<float>(count - before) / static_cast<float>(Steps[i].Goal - before);
            return (static_cast<float>(i) + part) / static_cast<float>(Steps.size());
        }
        before = Steps[i].Goal;
    }
    return 1;
}

bool LadderProgress::SetCount(int count, const RewardLadder& ladder)
{
    const int before = D.Count;
    const RewardStep* step = Step(ladder);
    if (count >= before) {
        D.Count = count;
    } else if (ladder.Counts == RewardLadder::Goals::SinceReward && step && step->Goal > 0) {
        const int waiting = before - D.CountRewarded;
        D.Count = AddCounts(D.CountRewarded + waiting - waiting % step->Goal, count);
    }
    return D.Count != before;
}

bool LadderProgress::IsOver(const RewardLadder& ladder) const
{
    // Who was rewarded for a last step that repeated is done with it when it doesn't any more.
    return ladder.Steps.empty()
        || (ladder.AfterLast == RewardLadder::Last::Ends
            && (D.LastRepeated > 0 || static_cast<size_t>(D.StepsRewarded) >= ladder.Steps.size()));
}

size_t LadderProgress::StepIndex(const RewardLadder& ladder) const
{
    return static_cast<size_t>(
        std::clamp(D.StepsRewarded, 0, std::max(0, static_cast<int>(ladder.Steps.size()) - 1)));
}

const RewardStep* LadderProgress::Step(const RewardLadder& ladder) const
{
    return IsOver(ladder) ? nullptr : &ladder.Steps[StepIndex(ladder)];
}

int64_t LadderProgress::NextInAll(const RewardLadder& ladder) const
{
    return int64_t(ladder.Steps[StepIndex(ladder)].Goal) * (int64_t(D.LastRepeated) + 1);
}

int LadderProgress::CountOfStep(const RewardLadder& ladder) const
{
    if (ladder.Counts == RewardLadder::Goals::SinceReward)
        return D.Count - D.CountRewarded;
    return ladder.Steps.empty() ? D.Count : D.Count - ladder.Steps[StepIndex(ladder)].Goal * D.LastRepeated;
}

bool LadderProgress::CanClaim(const RewardLadder& ladder) const
{
    const RewardStep* step = Step(ladder);
    if (!step || D.Count <= 0 || step->Goal <= 0 || step->Rewards.empty())
        return false;
    return ladder.Counts == RewardLadder::Goals::InAll ? D.Count >= NextInAll(ladder)
                                                       : D.Count - D.CountRewarded >= step->Goal;
}

const RewardStep* LadderProgress::Claim(const RewardLadder& ladder)
{
    if (!CanClaim(ladder))
        return nullptr;
    const RewardStep* step = Step(ladder);
    D.CountRewarded = ladder.Counts == RewardLadder::Goals::InAll ? static_cast<int>(NextInAll(ladder))
                                                                  : D.CountRewarded + step->Goal;
    const bool isLast = StepIndex(ladder) + 1 == ladder.Steps.size();
    (isLast && ladder.AfterLast == RewardLadder::Last::Repeats ? D.LastRepeated : D.StepsRewarded) += 1;
    return step;
}

} // namespace Corvane
