#pragma once

#include "engine/types/Described.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Corvane {

ENUMERATION(RewardState, Locked, ReadyToClaim, Claimed)

// Some steps of many, in the three forms that saved games have.

/// Bit i is step i: 64 at most.
class StepBits {
public:
    bool Has(size_t step) const { return step < 64 && (m_Bits >> step & 1) != 0; }
    void Add(size_t step) { m_Bits |= step < 64 ? uint64_t(1) << step : 0; }

    int64_t toInteger() const { return static_cast<int64_t>(m_Bits); }
    void setInteger(int64_t bits) { m_Bits = static_cast<uint64_t>(bits); }

private:
    uint64_t m_Bits = 0;
};

/// What both lists below save.
class StepNumbers {
public:
    using value_type = int;
    size_t size() const { return m_Numbers.size(); }
    void resize(size_t size) { m_Numbers.resize(size); }
    int& operator[](size_t index) { return m_Numbers[index]; }
    const int& operator[](size_t index) const { return m_Numbers[index]; }

protected:
    std::vector<int> m_Numbers;
};

/// Their places, in the order in which they came.
class StepPlaces : public StepNumbers {
public:
    bool Has(size_t step) const
    {
        return std::ranges::find(m_Numbers, static_cast<int>(step)) != m_Numbers.end();
    }
    void Add(size_t step) { m_Numbers.push_back(static_cast<int>(step)); }
};

/// A 1 for each of them, and a 0 for others.
class StepMarks : public StepNumbers {
public:
    bool Has(size_t step) const { return step < m_Numbers.size() && m_Numbers[step] == 1; }
    void Add(size_t step)
    {
        m_Numbers.resize(std::max(m_Numbers.size(), step + 1));
        m_Numbers[step] = 1;
    }
};

/// What somebody has claimed of a bar, a pass or a calendar, each step once and in any order. Whoever has the
/// rules tells whether a step is earned. For steps that come one after the other see LadderProgress.
template <class Steps> class ClaimedSteps : public Steps {
public:
    bool IsClaimed(size_t step) const { return this->Has(step); }
    RewardState GetState(size_t step, bool isEarned) const
    {
        return IsClaimed(step) ? RewardState::Claimed
            : isEarned         ? RewardState::ReadyToClaim
                               : RewardState::Locked;
    }
    bool CanClaim(size_t step, bool isEarned) const { return isEarned && !IsClaimed(step); }
    bool Claim(size_t step, bool isEarned) // false: there is nothing to claim, and nothing changes
    {
        if (!CanClaim(step, isEarned))
            return false;
        this->Add(step);
        return true;
    }
    /// At the end of a period, say: what was earned is the player's all the same. `take` gets each step.
    template <class IsEarned, class Take>
    void ClaimAll(size_t count, const IsEarned& isEarned, const Take& take)
    {
        for (size_t step = 0; step < count; ++step)
            if (Claim(step, isEarned(step)))
                take(step);
    }
};

} // namespace Corvane
