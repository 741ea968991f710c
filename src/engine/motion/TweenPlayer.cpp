/*
 * Builds a reusable tween from the component's described fields when it is first asked for, and
 * restarts it whenever the component is enabled, if so set.
 */
#include "engine/motion/TweenPlayer.h"

#include "engine/data/Xml.h"
#include "engine/motion/Tweens.h"

namespace eng {

const Tween& TweenPlayer::tween()
{
    if (m_tween.exists())
        return m_tween;
    m_moved = Property::find(object(), m_component, m_property);
    tween::Mover mover{
        &object(), [this] { return m_moved.read(); }, [this](const Vec4& value) { m_moved.write(value); }};
    const Vec4 to = parseValue(m_to);
    const Tween made = m_from.empty() ? tween::make(std::move(mover), to, m_seconds)
                                      : tween::make(std::move(mover), parseValue(m_from), to, m_seconds);
    made.ease(m_ease).delay(m_delay).loop(m_loops, m_loopKind).on(m_isReal ? Clock::Real : Clock::Game);
    // It would start by itself otherwise; here the caller of tween() decides.
    made.bindTo(*this).pause();
    m_tween = made.reusable();
    return m_tween;
}

void TweenPlayer::recreate()
{
    // The assignment swaps, so the old tween goes with the temporary, whose destructor forgets it.
    m_tween = {};
}

void TweenPlayer::enabled()
{
    if (m_playsByItself)
        tween().restart();
}

} // namespace eng
