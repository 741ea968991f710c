#pragma once

#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

struct RewardStep {
    DESCRIBED(RewardStep)
    FIELD(int, Goal) = 0;
    FIELD(ItemList, Rewards); // without any, nobody gets past this step
};
using RewardSteps = std::vector<RewardStep>;

/// Steps that earn something, and how their goals are meant. Settings own the steps; this only looks at them.
struct RewardLadder {
    enum class Goals {
        SinceReward, // each counts from where the step before it was rewarded
        InAll,
    };
    enum class Last { Ends, Repeats }; // the last step comes again and again, or not

    const RewardSteps& Steps;
    Goals Counts = Goals::SinceReward;
    Last AfterLast = Last::Ends;

    // For bars, whose steps can each be claimed as soon as the count in all has reached them.
    bool IsReached(size_t step, int count) const { return step < Steps.size() && count >= Steps[step].Goal; }
    float Fill(int count) const; // 0 to 1: every step has an equal part, however far apart the goals are
};

/// As it has always been stored.
struct LadderNumbers {
    DESCRIBED(LadderNumbers)
    FIELD(int, StepsRewarded, eng::storedAs("x")) = 0;
    FIELD(int, Count, eng::storedAs("y")) = 0;
    FIELD(int, CountRewarded, eng::storedAs("z")) = 0;
    FIELD(int, LastRepeated, eng::storedAs("w")) = 0; // how often the last step was rewarded again
};

/// How far somebody is on a ladder whose steps are claimed one after the other.
class LadderProgress {
    DESCRIBED(LadderProgress)
    FIELD(LadderNumbers, m_Numbers, eng::storedAs("D"));

public:
    int Count() const { return m_Numbers.Count; }
    int TimesRewarded() const { return AddCounts(m_Numbers.StepsRewarded, m_Numbers.LastRepeated); }
    int TimesRepeated() const { return m_Numbers.LastRepeated; } // the last step
    /// False: nothing changes. What counts since the last reward may begin anew with a smaller number: that
    /// drops all but the steps that are already reached.
    bool SetCount(int count, const RewardLadder& ladder);

    bool IsOver(const RewardLadder& ladder) const; // all is rewarded
    size_t StepIndex(const RewardLadder& ladder) const; // the present one; the last one stays
    const RewardStep* Step(const RewardLadder& ladder) const; // none once it's over
    int CountOfStep(const RewardLadder& ladder) const; // towards its goal
    bool CanClaim(const RewardLadder& ladder) const;
    const RewardStep* Claim(const RewardLadder& ladder); // goes on to the next; none: nothing is due
    /// The ladder has got a new first step: whoever is on it stays where he was, and isn't rewarded for what
    /// he has had. False: there was no step to go on to.
    bool KeepPlaceBehindNewStep(const RewardLadder& ladder);

private:
    int64_t NextInAll(const RewardLadder& ladder) const;
};

} // namespace Corvane
