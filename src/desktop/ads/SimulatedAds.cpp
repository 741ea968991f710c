/*
 * Plays an ad network with timers and a countdown window, and misbehaves as Fault tells it to.
 * Load marks a type as ready after a second; Show uses that mark up and leaves the rest to Play,
 * which reports its steps through Happened under the caller's number. Fault is read anew along the
 * way, so a change can reach an ad that is already running. OnStartAsync has to run first, since
 * the context, the length of an ad and the windows come from it.
 */
#include "desktop/ads/SimulatedAds.h"

#include "ads/privacy/ConsentForm.h"
#include "engine/assets/Asset.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

const RegisterService<SimulatedAds> Registered("AdsProvider");

constexpr double TimeToLoad = 1, TimeToOpen = 0.3; // real seconds
constexpr int BannerPixels = 120;

} // namespace

AdInfo SimulatedAds::Describe() const
{
    const std::string reason = Fault == AdsFault::None ? "" : eng::nameOf(Fault);
    return {.Network = "nobody", .Unit = "simulated", .Creative = "countdown", .Reason = reason};
}

eng::Task<> SimulatedAds::OnStartAsync(IContext& context)
{
    m_Context = &context;
    const auto& settings = context.Settings<SimulatedAdsSetting>();
    m_Seconds = settings.Seconds;
    m_Window = co_await SimulatedAdWindow::Load(settings.Window);
    if (settings.Banner.isEmpty())
        co_return;
    const auto banner = co_await eng::load<SimulatedBanner>(settings.Banner);
    m_Banner = &eng::copy(*banner, nullptr, eng::KeepPlace::Local, eng::CopyStart::SwitchedOff);
    eng::keep(m_Banner->object());
}

eng::Task<bool> SimulatedAds::Start(AdsAudience audience)
{
    m_Audience = audience;
    // Ads loaded before a new start are forgotten.
    m_Ready = {};
    // Hangs only as long as the fault lasts: when it is lifted, the start goes on.
    co_await eng::until([this] { return Fault != AdsFault::NeverStarts; }, eng::life(lifeMark()));
    co_return Fault != AdsFault::RefusesToStart;
}

void SimulatedAds::Load(AdsImpressionType type)
{
    if (Fault != AdsFault::NeverLoads)
        eng::detach(Fetch(type));
}

eng::Task<> SimulatedAds::Fetch(AdsImpressionType type)
{
    co_await eng::delay(TimeToLoad, eng::Clock::Real, eng::life(lifeMark()));
    const bool isThere = Fault != AdsFault::FailsToLoad;
    // Set before the news goes out, so a listener that asks IsReady at once gets the new state. A
    // failed load also clears an ad that was ready.
    m_Ready[static_cast<size_t>(type)] = isThere;
    Loaded.tell(type, isThere ? AdsLoad::Done : AdsLoad::Broken, Describe());
}

bool SimulatedAds::IsReady(AdsImpressionType type) const
{
    if (Fault == AdsFault::ThrowsWhenAsked)
        throw eng::Error(eng::ErrorKind::InvalidState, "the simulated provider has no answer");
    return m_Ready[static_cast<size_t>(type)];
}

void SimulatedAds::Show(int number, AdsImpressionType type, const std::string& placement)
{
    // Used up before anything can go wrong: also after a throw, the type has to be loaded again.
    m_Ready[static_cast<size_t>(type)] = false;
    if (Fault == AdsFault::Throws)
        throw eng::Error(eng::ErrorKind::InvalidState, "the simulated provider refuses " + placement);
    eng::detach(Play(number, type, placement));
}

void SimulatedAds::Close()
{
    if (m_Window)
        m_Window->Close();
}

eng::Task<> SimulatedAds::Play(int number, AdsImpressionType type, std::string placement)
{
    const eng::CancelToken life = eng::life(lifeMark());
    const auto tell = [&](AdsStep step) { Happened.tell(number, step, Describe()); };
    co_await eng::delay(TimeToOpen, eng::Clock::Real, life);
    // Ends without a word, so the caller hears no step at all for this number.
    if (Fault == AdsFault::NeverOpens)
        co_return;
    if (Fault == AdsFault::FailsToOpen)
        co_return tell(AdsStep::Failed);
    tell(AdsStep::Displayed);
    Paid.tell({"simulator", Describe(), type, placement, 0, "simulated"});
    // The ad was displayed and paid for, but neither a reward nor an end follows.
    if (Fault == AdsFault::NeverEnds)
        co_return;
    const bool wasSeen = co_await WatchSimulated(m_Window, m_Seconds);
    // The watching doesn't depend on the life of this object, which may have ended in the
    // meantime; the steps below use its members.
    life.throwIfCancelled();
    if (Fault == AdsFault::BreaksOff)
        co_return tell(AdsStep::Failed);
    // An ad closed early pays nothing, whatever the fault. One seen to the end pays once, twice
    // with PaysTwice, and not at all with NeverPays.
    const int payments = !wasSeen || Fault == AdsFault::NeverPays ? 0 : Fault == AdsFault::PaysTwice ? 2 : 1;
    if (Fault == AdsFault::PaysLate) {
        tell(AdsStep::Hidden);
        co_await eng::delay(TimeToOpen, eng::Clock::Real, life);
    }
    for (int i = 0; i < payments; ++i)
        tell(AdsStep::Rewarded);
    tell(AdsStep::Hidden);
}

void SimulatedAds::ShowBanner(const std::string&)
{
    if (m_Banner)
        m_Banner->Show(BannerPixels);
    // The height is told even if the settings have no banner, so the listeners get the same 120
    // pixels either way.
    BannerChanged.tell(BannerPixels);
}

void SimulatedAds::HideBanner()
{
    if (m_Banner)
        m_Banner->object().setActive(false);
    BannerChanged.tell(0);
}

void SimulatedAds::Track(const AdEvent& event)
{
    eng::logInfo("advertisers hear: " + std::string(eng::nameOf(event.Type)) + " "
        + std::to_string(event.Value) + " " + eng::nameOf(event.Resource));
}

eng::Task<ConsentSnapshot> SimulatedAds::AskConsent()
{
    constexpr int NoForm = 2;
    // Answers with an error in place of a form, and leaves the player's earlier answer as it was.
    if (Fault == AdsFault::FailsToOpen) {
        ConsentSnapshot failure;
        failure.ErrorStage = "presentation";
        failure.ErrorCode = NoForm;
        co_return failure;
    }
    co_await ConsentForm::Ask(*m_Context);
    co_return ConsentForm::GetAnswer();
}

} // namespace Corvane
