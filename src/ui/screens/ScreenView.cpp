/*
 * Carries what heirs share: default hooks that finish at once, a wait for leaving the stack, and
 * world objects that are shown, hidden and destroyed with the screen.
 */
#include "ui/screens/ScreenView.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

eng::Task<> ScreenView::WaitForHide() const
{
    // The view may be destroyed during the wait, so the lambda checks a handle before it reads the
    // flag.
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

eng::Object& ScreenView::AddToWorld(const eng::Object& model)
{
    eng::Object& part = eng::copy(model, nullptr, eng::KeepPlace::Local,
        object().isActive() ? eng::CopyStart::AsSource : eng::CopyStart::SwitchedOff);
    m_World.emplace_back(&part);
    return part;
}

void ScreenView::ShowWorld(bool isSeen) const
{
    for (const eng::Handle<eng::Object>& part : m_World)
        if (part)
            part->setActive(isSeen);
}

void ScreenView::RemoveWorld()
{
    // The list is emptied before anything is destroyed, so destroyed() after CleanUp() finds
    // nothing left.
    for (const eng::Handle<eng::Object>& part : std::exchange(m_World, {}))
        eng::destroy(part);
}

void ScreenView::destroyed()
{
    RemoveWorld();
    OnCleanUp(true);
}

void ScreenView::CleanUp()
{
    m_ScreenOnStack = false;
    RemoveWorld();
    OnCleanUp(false);
}

} // namespace Corvane
