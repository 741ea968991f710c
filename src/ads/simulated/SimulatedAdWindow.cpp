#include "ads/simulated/SimulatedAdWindow.h"

#include "engine/tasks/Wait.h"

namespace Corvane {

void SimulatedAdWindow::created()
{
    m_CloseButton->SetListener({this, &SimulatedAdWindow::Close});
    m_GoOnButton->SetListener({this, &SimulatedAdWindow::Close});
}

eng::Task<bool> SimulatedAdWindow::Show(double seconds)
{
    m_End = eng::Time::current().seconds(eng::Clock::Real) + seconds;
    m_IsOver = false;
    object().setActive(true);
    update();
    co_await eng::until([this] { return !object().isOn(); }, eng::life(*this));
    co_return m_IsOver;
}

void SimulatedAdWindow::Close()
{
    object().setActive(false);
}

void SimulatedAdWindow::update()
{
    const double left = m_End - eng::Time::current().seconds(eng::Clock::Real);
    m_IsOver = left <= 0;
    m_SecondsLeft->setText(std::to_string(static_cast<int>(std::ceil(left))));
    m_SecondsLeft->object().setActive(!m_IsOver);
    m_GoOnButton->object().setActive(m_IsOver);
}

} // namespace Corvane
