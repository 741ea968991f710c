#include "ads/simulated/SimulatedAds.h"

#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

const RegisterService<SimulatedAds> Registered("AdsProvider");

constexpr double TimeToLoad = 1, TimeToOpen = 0.3; // real seconds

} // namespace

eng::Task<> SimulatedAds::OnStartAsync(IContext& context)
{
    const auto& settings = context.Settings<SimulatedAdsSetting>();
    m_Seconds = settings.Seconds;
    if (settings.Window.isEmpty())
        co_return;
    const auto loaded = co_await eng::load<SimulatedAdWindow>(settings.Window);
    m_Window = &eng::copy(*loaded, nullptr, eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
    eng::keep(m_Window->object());
}

void SimulatedAds::Start(bool mayBePersonal)
{
    m_IsPersonal = mayBePersonal;
    m_Ready = {};
}

void SimulatedAds::Load(AdsImpressionType type)
{
    const auto place = static_cast<size_t>(type);
    if (Fault != AdsFault::NeverLoads && !m_Ready[place] && !m_Loading[place])
        eng::detach(Fetch(type));
}

eng::Task<> SimulatedAds::Fetch(AdsImpressionType type)
{
    const auto place = static_cast<size_t>(type);
    m_Loading[place] = true;
    co_await eng::delay(TimeToLoad, eng::Clock::Real, eng::life(lifeMark()));
    m_Loading[place] = false;
    m_Ready[place] = true;
}

void SimulatedAds::Show(int number, AdsImpressionType type, const std::string& placement)
{
    m_Ready[static_cast<size_t>(type)] = false;
    if (Fault == AdsFault::Throws)
        throw eng::Error(eng::ErrorKind::InvalidState, "the simulated provider refuses " + placement);
    eng::detach(Play(number));
}

void SimulatedAds::Close()
{
    if (m_Window)
        m_Window->Close();
}

eng::Task<> SimulatedAds::Play(int number)
{
    const eng::CancelToken life = eng::life(lifeMark());
    co_await eng::delay(TimeToOpen, eng::Clock::Real, life);
    if (Fault == AdsFault::NeverOpens)
        co_return;
    if (Fault == AdsFault::FailsToOpen)
        co_return Happened.tell(number, AdsStep::Failed);
    Happened.tell(number, AdsStep::Displayed);
    if (Fault == AdsFault::NeverEnds)
        co_return;
    const bool wasSeen = co_await Watch();
    life.throwIfCancelled();
    if (Fault == AdsFault::BreaksOff)
        co_return Happened.tell(number, AdsStep::Failed);
    const int payments = !wasSeen || Fault == AdsFault::NeverPays ? 0 : Fault == AdsFault::PaysTwice ? 2 : 1;
    if (Fault == AdsFault::PaysLate) {
        Happened.tell(number, AdsStep::Hidden);
        co_await eng::delay(TimeToOpen, eng::Clock::Real, life);
    }
    for (int i = 0; i < payments; ++i)
        Happened.tell(number, AdsStep::Rewarded);
    Happened.tell(number, AdsStep::Hidden);
}

eng::Task<bool> SimulatedAds::Watch() const
{
    if (m_Window)
        co_return co_await m_Window->Show(m_Seconds);
    co_await eng::delay(m_Seconds, eng::Clock::Real, eng::life(lifeMark()));
    co_return true;
}

} // namespace Corvane
