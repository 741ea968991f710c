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

    void Add(ISlowUpdate& service) { m_Services.push_back({&service}); }
    void Clear();
    void Advance(float time, const Tick& tick); // real seconds: a paused battle holds up no service

private:
    struct Entry {
        ISlowUpdate* Service = nullptr;
        double LastTick = 0;
    };
    void TickLast(const Tick& tick);

    std::vector<Entry> m_Services;
    size_t m_Waiting = 0; // the first ones: they wait for their tick of this period
    bool m_AreFramesSlow = false; // since the last period
    double m_Now = 0;
    double m_NextPeriod = 3; // later at first, so that the start is over
};

} // namespace Corvane
