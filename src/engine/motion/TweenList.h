#pragma once

#include "engine/motion/TweenState.h"

namespace eng {

/// Owns all tweens and moves them.
class TweenList {
public:
    TweenState& add(TweenState::Kind kind); // it starts in the next step
    TweenState* find(uint32_t slot, uint64_t birth) const; // none once it is forgotten
    void start(TweenState& tween);
    void handOver(TweenState& part, TweenState& sequence);
    void forget(TweenState& tween); // its owner is gone
    void advance();
    void cancelWaits(); // the program ends

    /// Those that play by themselves, not the parts of sequences.
    template <class Visit> void forEach(Visit&& visit) const
    {
        for (size_t i = 0; i < m_playing.size(); ++i)
            if (TweenState* tween = m_playing[i]; tween && tween->status != TweenState::Status::Over)
                visit(*tween);
    }

private:
    void removeEnded();
    void free(TweenState& tween);

    std::vector<std::unique_ptr<TweenState>> m_tweens;
    std::vector<uint32_t> m_freeSlots;
    std::vector<TweenState*> m_playing; // in order of their start; none for those that joined a sequence
    std::vector<TweenState*> m_leaving;
};

} // namespace eng
