#pragma once

#include "engine/types/Single.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace eng {

class Animator;
class ClipPlayer;
class TweenList;

/// Those who advance in every frame. They may come and go while it happens.
template <class T> class StepList {
public:
    void add(T& one) { m_all.push_back(&one); }
    void remove(T& one) { std::replace(m_all.begin(), m_all.end(), &one, static_cast<T*>(nullptr)); }
    template <class Step> void forEach(Step&& step)
    {
        const size_t count = m_all.size(); // who comes meanwhile begins with the next frame
        for (size_t i = 0; i < count; ++i)
            if (T* one = m_all[i])
                step(*one);
        std::erase(m_all, nullptr);
    }

private:
    std::vector<T*> m_all;
};

/// All that moves by itself: clips, animators and tweens. The engine owns it and calls it in the frame's
/// order.
class Motion : public Single<Motion> {
public:
    Motion();
    ~Motion();

    // --- the frame's steps
    void advance();
    void applyPoses(); // of clips whose time was set by hand
    /// When the program ends: whoever waits for the end of a movement is cancelled.
    void cancelWaits();
    static bool isClosing() { return !currentOrNone() || current().m_isClosing; }

    TweenList& tweens() { return *m_tweens; }
    StepList<ClipPlayer>& clipPlayers() { return m_clipPlayers; }
    StepList<Animator>& animators() { return m_animators; }

private:
    std::unique_ptr<TweenList> m_tweens;
    StepList<ClipPlayer> m_clipPlayers;
    StepList<Animator> m_animators;
    bool m_isClosing = false;
};

} // namespace eng
