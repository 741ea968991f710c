/*
 * Works out how far a count has come on a ladder of steps and what may be claimed. SetCount brings
 * in the count, CanClaim compares it with the present step, and Claim books the reward and goes
 * on. The four stored numbers are all the state; the ladder is passed in each time, so the numbers
 * must cope with one that has changed.
 */
#include "inventory/RewardLadder.h"

#include "settings/CheckedClass.h"

#include <algorithm>

namespace Corvane {

namespace {

// Both mistakes would also make CanClaim refuse the step for good.
const CheckedClass<RewardStep> Checked([](const RewardStep& step) {
    Mistakes mistakes;
    if (step.Rewards.empty())
        mistakes.emplace_back("has no Rewards: nobody gets past it");
    if (step.Goal < 1)
        mistakes.push_back("has a Goal of " + std::to_string(step.Goal));
    return mistakes;
});

} // namespace

float RewardLadder::Fill(int count) const
{
    int before = 0;
    for (size_t i = 0; i < Steps.size(); ++i) {
        if (count < Steps[i].Goal) {
            // With goals 10 and 30, a count of 20 is halfway through the second step: (1 + 0.5) /
            // 2 = 0.75. A ladder without steps never gets here and is full.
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
    const int before = m_Numbers.Count;
    const RewardStep* step = Step(ladder);
    if (count >= before) {
        m_Numbers.Count = count;
    } else if (ladder.Counts == RewardLadder::Goals::SinceReward && step && step->Goal > 0) {
        // With a goal of 10, a count of 37 and 10 rewarded, 27 wait. A new count of 4 drops the
        // unfinished 7 and gives 30 + 4 = 34; a 5 after that gives 35.
        const int64_t waiting = std::max<int64_t>(int64_t(before) - m_Numbers.CountRewarded, 0);
        m_Numbers.Count = AddCounts(static_cast<int>(before - waiting % step->Goal), count);
    }
    return m_Numbers.Count != before;
}

bool LadderProgress::IsOver(const RewardLadder& ladder) const
{
    // Who was rewarded for a last step that repeated is done with it when it doesn't any more.
    return ladder.Steps.empty()
        || (ladder.AfterLast == RewardLadder::Last::Ends
            && (m_Numbers.LastRepeated > 0
                || static_cast<size_t>(m_Numbers.StepsRewarded) >= ladder.Steps.size()));
}

size_t LadderProgress::StepIndex(const RewardLadder& ladder) const
{
    // StepsRewarded may lie beyond a ladder that has become shorter. An empty one answers 0, which
    // must not be used as an index.
    return static_cast<size_t>(
        std::clamp(m_Numbers.StepsRewarded, 0, std::max(0, static_cast<int>(ladder.Steps.size()) - 1)));
}

const RewardStep* LadderProgress::Step(const RewardLadder& ladder) const
{
    return IsOver(ladder) ? nullptr : &ladder.Steps[StepIndex(ladder)];
}

int64_t LadderProgress::NextInAll(const RewardLadder& ladder) const
{
    // A last step of 50 that was repeated twice is due again at 150. The product is taken in 64
    // bits, as it may exceed an int.
    return int64_t(ladder.Steps[StepIndex(ladder)].Goal) * (int64_t(m_Numbers.LastRepeated) + 1);
}

int LadderProgress::CountOfStep(const RewardLadder& ladder) const
{
    int64_t rewarded = 0;
    if (ladder.Counts == RewardLadder::Goals::SinceReward)
        rewarded = m_Numbers.CountRewarded;
    else if (!ladder.Steps.empty())
        rewarded = int64_t(ladder.Steps[StepIndex(ladder)].Goal) * m_Numbers.LastRepeated;
    // In all, with a goal of 50 repeated twice, a count of 120 shows 20.
    return static_cast<int>(std::clamp<int64_t>(m_Numbers.Count - rewarded, 0, INT32_MAX));
}

bool LadderProgress::CanClaim(const RewardLadder& ladder) const
{
    const RewardStep* step = Step(ladder);
    if (!step || m_Numbers.Count <= 0 || step->Goal <= 0 || step->Rewards.empty())
        return false;
    return ladder.Counts == RewardLadder::Goals::InAll
        ? m_Numbers.Count >= NextInAll(ladder)
        : int64_t(m_Numbers.Count) - m_Numbers.CountRewarded >= step->Goal;
}

const RewardStep* LadderProgress::Claim(const RewardLadder& ladder)
{
    if (!CanClaim(ladder))
        return nullptr;
    const RewardStep* step = Step(ladder);
    // Books the goal and not the count, so a surplus remains: 25 against a goal of 10 leaves 15
    // for the next step.
    m_Numbers.CountRewarded = ladder.Counts == RewardLadder::Goals::InAll
        ? static_cast<int>(NextInAll(ladder))
        : m_Numbers.CountRewarded + step->Goal;
    const bool isLast = StepIndex(ladder) + 1 == ladder.Steps.size();
    // A repeating last step leaves StepsRewarded alone, so StepIndex stays on it.
    int& times = isLast && ladder.AfterLast == RewardLadder::Last::Repeats ? m_Numbers.LastRepeated
                                                                           : m_Numbers.StepsRewarded;
    times = AddCounts(times, 1);
    return step;
}

bool LadderProgress::KeepPlaceBehindNewStep(const RewardLadder& ladder)
{
    // A repeating last step can't be passed: of three steps, 2 is the limit then, else 3. For an
    // empty ladder the subtraction wraps around, but the size check below refuses it.
    const size_t last = ladder.Steps.size() - (ladder.AfterLast == RewardLadder::Last::Repeats ? 1 : 0);
    if (ladder.Steps.size() < 2 || static_cast<size_t>(m_Numbers.StepsRewarded) >= last)
        return false;
    ++m_Numbers.StepsRewarded;
    return true;
}

} // namespace Corvane
