#include "ui/screens/ScreenView.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

eng::Task<> ScreenView::WaitForHide() const
{
    const eng::Handle<const ScreenView> screen(this);
    co_await eng::until([screen] { return !screen.exists() || !screen->m_ScreenOnStack; });
}

eng::Task<> ScreenView::OnSetupBeforeShow(const DependencyLocator&)
{
    return eng::finished();
}

eng::Task<bool> ScreenView::OnCanHideScreen(bool)
{
    return eng::finished(true);
}

void ScreenView::CleanUp()
{
    m_ScreenOnStack = false;
    if (m_CanvasGroup)
        m_CanvasGroup->setAlpha(1); // a fade-out may have been cut short
    OnCleanUp(false);
}

} // namespace Corvane
