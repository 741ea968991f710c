#pragma once

#include <cstddef>
#include <functional>
#include <vector>

namespace Corvane {

class ISlowUpdate;

/// Gives every slow service one tick a second, a few of them each frame, the last registered first.
class SlowUpdates {
public:
    using Tick = std::function<void(ISlowUpdate& service, float time)>;

    void Add(ISlowUpdate& service) { m_SlowUpdate.push_back(&service); }
    void Clear();
    void Advance(float time, const Tick& tick);

private:
    void TickLast(const Tick& tick);

    std::vector<ISlowUpdate*> m_SlowUpdate;
    std::vector<ISlowUpdate*> m_SlowUpdateToUpdate; // those that wait for their tick of this period
    float m_SlowUpdateTime = 3; // seconds to the next period; longer at first, so that the start is over
    float m_TimeToNextSlowUpdate = 0; // seconds since this period began
    float m_OldTimeToNextSlowUpdate = 0; // length of the last period
};

} // namespace Corvane
