#include "ui/widgets/TimerWidget.h"

#include "framework/IContext.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

void TimerWidget::SetEndTime(eng::DateTime endTime)
{
    m_EndTime = endTime;
    Refresh();
}

void TimerWidget::OnUpdate(float, bool)
{
    if (m_Running)
        Refresh();
}

void TimerWidget::Refresh()
{
    auto& timeService = Service<ITimeService>();
    const eng::TimeSpan left = m_EndTime - (m_UseLocalTime ? timeService.Now() : timeService.UtcNow());
    m_Running = left.totalSeconds() > 0.001;
    std::string text = m_Running ? timeService.GetLocalizedTime(left) : std::string();
    if (m_Running && m_UseLocalizedFormat)
        text = m_TimeFormatTermId.GetTranslationFormatted(text);
    if (m_TimeText && m_TimeText->text() != text)
        m_TimeText->setText(text);
}

} // namespace Corvane
