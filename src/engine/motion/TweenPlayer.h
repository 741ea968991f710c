#pragma once

#include "engine/motion/Property.h"
#include "engine/motion/Tween.h"
#include "engine/objects/Object.h"

namespace eng {

/// A tween that a template describes. It moves one property of its object, named as in clips:
///
///     <TweenPlayer property="position" from="0 -80 0" to="0 0 0" seconds="0.22" ease="OutBack"/>
class TweenPlayer final : public Component {
    DESCRIBED(TweenPlayer, Component)
    FIELD(std::string, m_component, storedAs("component")); // empty: the object's own property
    FIELD(std::string, m_property, storedAs("property")) = "scale";
    FIELD(std::string, m_from, storedAs("from")); // empty: from where it is when it begins
    FIELD(std::string, m_to, storedAs("to")) = "1 1 1";
    FIELD(double, m_seconds, storedAs("seconds")) = 0.3;
    FIELD(double, m_delay, storedAs("delay")) = 0;
    FIELD(Ease, m_ease, storedAs("ease")) = Ease::OutQuad;
    FIELD(int, m_loops, storedAs("loops")) = 1; // 0: without end
    FIELD(Loop, m_loopKind, storedAs("loopKind")) = Loop::Again;
    FIELD(bool, m_isReal, storedAs("realTime")) = false;
    FIELD(bool, m_playsByItself, storedAs("playsByItself")) = true; // whenever it is switched on

public:
    double seconds() const { return m_seconds; }
    /// The tween itself, to play, pause, rewind, restart, complete and await.
    const Tween& tween();
    /// Forgets where the movement began: after its object was placed anew.
    void recreate();

protected:
    void enabled() override;

private:
    Property m_moved;
    ReusableTween m_tween;
};

} // namespace eng
