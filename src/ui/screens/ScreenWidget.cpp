/*
 * Gives widgets an empty default setup and, on destruction, runs their clean-up before the
 * provider forgets them.
 */
#include "ui/screens/ScreenWidget.h"

#include "ui/screens/IWidgetProvider.h"

namespace Corvane {

eng::Task<> ScreenWidget::OnSetupBeforeShow(const DependencyLocator&)
{
    return eng::finished();
}

void ScreenWidget::destroyed()
{
    OnCleanUp(true);
    if (m_WidgetProvider)
        m_WidgetProvider->Forget(*this);
}

} // namespace Corvane
