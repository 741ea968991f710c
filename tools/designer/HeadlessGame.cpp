/*
 * Starts, steps and ends a whole game without a window. Time passes only through Advance, which
 * Wait and WaitUntil call frame by frame. While the object lives it listens to the log and gathers
 * errors, which a wait that takes too long adds to its message.
 */
#include "designer/HeadlessGame.h"

#include "ads/privacy/ConsentForm.h"
#include "engine/app/End.h"
#include "engine/render/Camera.h"
#include "engine/text/Texts.h"
#include "ui/sceneries/ISceneryService.h"

#include <chrono>
#include <cmath>

namespace Corvane {

HeadlessGame::HeadlessGame(const Phone& phone)
    : m_Phone(phone)
{
    // Set before the game opens and given back only after it has closed, so errors from starting
    // and ending are gathered, too. The listener from before still hears everything.
    m_ListenerBefore = eng::setLogListener([this](eng::LogLevel level, const std::string& text) {
        if (level >= eng::LogLevel::Error)
            Errors += text + "\n";
        if (m_ListenerBefore)
            m_ListenerBefore(level, text);
    });
    if (!phone.NeedsTutorials)
        m_NoTutorials.emplace();
    OpenGame();
    if (!phone.Language.empty())
        eng::Texts::current().setLanguage(phone.Language);
}

HeadlessGame::~HeadlessGame()
{
    CloseGame();
    eng::setLogListener(std::move(m_ListenerBefore));
}

// Each opening starts the clock at the phone's date again. Without a save folder the files lie in
// Folder, which lives as long as this object, so a reopened game finds them.
void HeadlessGame::OpenGame()
{
    eng::Camera::setWindowSize(m_Phone.Size);
    Engine = std::make_unique<eng::Engine>(eng::EngineOptions{
        .utcTicks = m_Phone.Date.ticks(),
        .files = {.assetFolder = m_Phone.Assets,
            .dataFolder = m_Phone.SaveFolder.empty() ? Folder.Path() : m_Phone.SaveFolder,
            .exactWrites = m_Phone.IsExact},
        .assetReading = m_Phone.IsExact ? eng::AssetReading::AtNextStep : eng::AssetReading::OnThreads,
        .reach = m_Phone.Reach,
    });
    if (!m_Phone.NeedsTutorials) { // they know its questions, too
        ConsentForm::Keep({.AllowsAnalytics = true, .AllowsPersonalAds = true});
        ConsentForm::KeepGrown();
    }
    Root = &eng::create("Game").add<Game>();
}

// Quitting takes frames, so the engine goes on until the end is reported and is destroyed only
// then. A second call does nothing.
void HeadlessGame::CloseGame()
{
    if (!Engine)
        return;
    eng::App::current().quit();
    do
        Advance();
    while (!eng::hasEnded());
    Engine.reset();
}

void HeadlessGame::Wait(double seconds)
{
    for (auto frames = std::lround(seconds / m_Phone.Frame); frames > 0; --frames)
        Advance();
}

// Checks before the first frame, so a condition that already holds costs no time. In exact runs 60
// seconds are 3000 frames of 0.02, however fast the computer is.
void HeadlessGame::WaitUntil(const std::function<bool()>& condition, const std::string& what, int atMost)
{
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    for (int frame = 0; !condition(); ++frame) {
        const double waited = m_Phone.IsExact
            ? frame * m_Phone.Frame // threads don't care how fast frames go by
            : std::chrono::duration<double>(Clock::now() - start).count();
        if (waited >= atMost)
            throw eng::Error(
                eng::ErrorKind::TimeOut, "waited too long for " + what + ", on " + Scenery() + "\n" + Errors);
        Advance();
    }
}

void HeadlessGame::WaitForFirstScenery()
{
    WaitUntil([this] { return Root->IsStarted() && Service<ISceneryService>().IsTopSceneryReady(); },
        "the first scenery");
}

std::string HeadlessGame::Scenery() const
{
    // Asked with Get, which may answer null, because a failed wait can need the name before there
    // are sceneries.
    const auto* sceneries = Context().Services().Get<ISceneryService>();
    const ScenerySettingId top = sceneries ? sceneries->GetTopScenery() : ScenerySettingId();
    return top.IsEmpty() ? "" : top.ToString();
}

} // namespace Corvane
