#include "engine/motion/Motion.h"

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
    m_tweens->advance();
}

void Motion::applyPoses() { }

void Motion::cancelWaits()
{
    m_isClosing = true;
    m_tweens->cancelWaits();
}

} // namespace eng
