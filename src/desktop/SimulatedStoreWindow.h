/*
 * Shows a question with two buttons and turns the closing of the window into the answer: Ask
 * switches the window on and sleeps until it is off again.
 */
#pragma once

#include "engine/tasks/Task.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Label.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Asks, above the whole game, as a platform's store would.
class SimulatedStoreWindow final : public eng::Component {
    DESCRIBED(SimulatedStoreWindow, eng::Component)
    FIELD(eng::Handle<eng::Label>, m_Question);
    FIELD(eng::Handle<GuiButton>, m_Yes);
    FIELD(eng::Handle<GuiButton>, m_No);

public:
    eng::Task<bool> Ask(std::string question)
    {
        m_Question->setText(question);
        // Forgets the answer to the question before; otherwise a no after a yes would count as a
        // yes.
        m_IsAgreed = false;
        object().setActive(true);
        co_await eng::until([this] { return !object().isOn(); }, eng::life(*this));
        co_return m_IsAgreed;
    }

private:
    void created() override
    {
        m_Yes->SetListener({this, &SimulatedStoreWindow::Agree});
        m_No->SetListener({this, &SimulatedStoreWindow::Close});
    }
    void Agree()
    {
        // Set before closing, since Ask reads it once the window is off.
        m_IsAgreed = true;
        Close();
    }
    void Close() { object().setActive(false); }

    bool m_IsAgreed = false;
};

} // namespace Corvane
