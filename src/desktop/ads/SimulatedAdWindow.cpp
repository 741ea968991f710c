/*
 * Runs the countdown of a pretended ad. Show sets the end and sleeps until the window is switched
 * off, while update compares the clock with that end. Both buttons only close, so the time alone
 * decides whether the ad counts as seen.
 */
#include "desktop/ads/SimulatedAdWindow.h"

#include "engine/assets/Asset.h"
#include "engine/tasks/Wait.h"

namespace Corvane {

namespace {

constexpr double Patience = 60; // seconds after the end: then nobody is there, and the reward comes by itself

} // namespace

eng::Task<eng::Handle<SimulatedAdWindow>> SimulatedAdWindow::Load(eng::AssetAddress address)
{
    // An empty handle is a valid result: WatchSimulated then just lets the time pass.
    if (address.isEmpty())
        co_return eng::Handle<SimulatedAdWindow>();
    const auto loaded = co_await eng::load<SimulatedAdWindow>(address);
    const eng::Handle<SimulatedAdWindow> window
        = &eng::copy(*loaded, nullptr, eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
    eng::keep(window->object());
    co_return window;
}

eng::Task<bool> WatchSimulated(eng::Handle<SimulatedAdWindow> window, double seconds)
{
    if (window)
        co_return co_await window->Show(seconds);
    co_await eng::delay(seconds, eng::Clock::Real);
    co_return true;
}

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
    // Fills in the seconds and buttons at once, so that nothing of the last countdown shows.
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
    // Comes before the close below, so a window that closes by itself counts as seen.
    m_IsOver = left <= 0;
    if (left < -Patience)
        return Close();
    // Rounded up: 2.3 seconds left read as 3, and the number is hidden when none are left.
    m_SecondsLeft->setText(std::to_string(static_cast<int>(std::ceil(left))));
    m_SecondsLeft->object().setActive(!m_IsOver);
    m_GoOnButton->object().setActive(m_IsOver);
}

} // namespace Corvane
