/*
 * A click starts Run, which switches the button off, waits for Act and then for the rest in real
 * time, and leaves switching it on to OnRested.
 */
#include "ui/widgets/ActionButtonWidget.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

void ActionButtonWidget::Initialize(IContext&)
{
    m_Button->clicked.clear();
    m_Button->clicked.add({this, &ActionButtonWidget::OnClicked});
}

eng::Task<> ActionButtonWidget::Run()
{
    // Copied before the first wait, as the widget may be gone after it.
    const eng::Handle<ActionButtonWidget> self = this;
    const eng::Handle<eng::Button> button = m_Button;
    const double rest = m_ButtonInactiveMilliseconds / 1000.;
    button->setInteractable(false);
    try {
        co_await Act();
    } catch (...) { // the next tap may succeed
        eng::reportFailure(std::current_exception(), button.get());
    }
    co_await eng::delay(rest, eng::Clock::Real);
    if (self && button)
        self->OnRested();
}

} // namespace Corvane
