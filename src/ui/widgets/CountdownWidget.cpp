/*
 * Shows one number per round, growing it from the initial to the full size, then holding it as
 * long again.
 */
#include "ui/widgets/CountdownWidget.h"

#include "engine/base/Maths.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Tweens.h"

namespace Corvane {

eng::Task<> CountdownWidget::AnimateTime(eng::TimeSpan time)
{
    const eng::CancelToken life = eng::life(*this);
    const int count = ++m_Count;
    // Read only once, as a later countdown may find the rectangle half grown.
    if (!m_FullSize)
        m_FullSize = m_NumberParent->size();
    const auto seconds = static_cast<double>(m_AnimDuration);
    // A newer call raises m_Count, so the older loop stops after its wait.
    for (int number = eng::nearestInt(time.totalSeconds()); number > 0 && count == m_Count; --number) {
        m_Text->setText(std::to_string(number));
        eng::tween::kill(m_NumberParent->object());
        m_NumberParent->setSize(m_InitSize);
        eng::tween::size(*m_NumberParent, *m_FullSize, seconds).ease(m_Ease).on(eng::Clock::Real);
        co_await eng::delay(2 * seconds, eng::Clock::Real, life);
    }
}

} // namespace Corvane
