#pragma once

namespace Corvane {

/// What changes in the saved player while one of these lives is the work of clocks, not of the player: energy
/// that refills, a new day. A save that only clocks have asked for doesn't make a castle the better one
/// of two. Whoever keeps one across a wait speaks for all that happens meanwhile.
class Clockwork {
public:
    Clockwork() { ++s_Running; }
    ~Clockwork() { --s_Running; }
    Clockwork(const Clockwork&) = delete;
    Clockwork& operator=(const Clockwork&) = delete;

    static bool IsRunning() { return s_Running > 0; }

private:
    static inline int s_Running = 0;
};

} // namespace Corvane
