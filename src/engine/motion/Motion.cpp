/*
 * Steps clips, animators and tweens in that order, and wakes waiting coroutines at the end.
 */
#include "engine/motion/Motion.h"

#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/TweenList.h"

namespace eng {

Motion::Motion()
    : m_tweens(std::make_unique<TweenList>())
{
}

Motion::~Motion()
{
    cancelWaits();
}

void Motion::advance()
{
    m_clipPlayers.forEach([](ClipPlayer& player) { player.advance(); });
    m_animators.forEach([](Animator& animator) { animator.advance(); });
    m_tweens->advance();
}

void Motion::applyPoses()
{
    m_clipPlayers.forEach([](ClipPlayer& player) { player.applyChangedTime(); });
}

void Motion::cancelWaits()
{
    // Set before anyone is woken: a coroutine from `ClipPlayer::ended` asks `isClosing` as it
    // resumes, and would otherwise take this for a normal end.
    m_isClosing = true;
    m_clipPlayers.forEach([](ClipPlayer& player) { player.cancelWaits(); });
    m_tweens->cancelWaits();
}

} // namespace eng
