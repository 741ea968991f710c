/*
 * Builds the game's services on an engine whose clock the test moves. The constructor goes as far
 * as a loaded save, Start brings the services to their active state, and Advance steps the engine
 * and then the services. The destructor takes them down from whichever state they reached.
 */
#include "TestGame.h"

#include "cloud/backend/BackendSetting.h"
#include "core/FeatureFlag.h"
#include "core/Messages.h"
#include "engine/render/Camera.h"
#include "game/GameServices.h"
#include "userdata/IUser.h"
#include "web/TestServer.h"

namespace Corvane {

TestGame::TestGame(std::string assets)
    : Engine({.utcTicks = eng::DateTime(2024, 5, 1, 12).ticks(),
          .files = {.assetFolder = std::move(assets), .dataFolder = Folder.Path(), .exactWrites = true},
          .reach = TestServer::Reach()})
{
    eng::Camera::setWindowSize({540, 960}); // another game may have had another phone
    Context.SetServices(&m_Services);
    RegisterGameServices(m_Services);
    // Run goes through Advance, so services get updates even while their initialisation is
    // pending.
    Run(m_Services.Initialize());
    IUser& user = Context.Service<IUser>();
    Context.SetUserData(&user.GetDataLocator());
    SettingsManager::LoadSetting(0, SettingsManager::Source::Defaults);
    Context.SetSettings(&SettingsManager::Locator());
    Settings<BackendSetting>().m_Hostname.clear(); // for tests of the backend to fill
    Run(user.Load(true));
}

TestGame::~TestGame()
{
    // A test that never called Start has services that are only initialised, hence the two
    // questions.
    if (m_Services.IsActivated())
        m_Services.DeActivate();
    if (m_Services.IsStarted())
        m_Services.Finish();
    m_Services.DeInitialize();
    eng::Web::current().cancelAll(); // while the services stand
    eng::FrameWaits::current().cancelAll();
    SettingsManager::Unload();
    Messages::Clear();
    FeatureFlag::Use({});
}

void TestGame::Start()
{
    // Service calls this each time, so only the first call may start anything.
    if (m_Services.IsStarted())
        return;
    Run(m_Services.Start());
    const RuntimeDataDelivery nothing;
    Run(m_Services.SetupBeforeActivate(nothing));
    m_Services.Activate();
}

void TestGame::Advance(double seconds)
{
    constexpr double Step = 0.02;
    // Rounded, as a quotient just below a whole number would otherwise lose a frame. One second
    // makes 50 frames, and 0.005 seconds make none.
    for (auto frames = static_cast<int>(std::lround(seconds / Step)); frames > 0; --frames) {
        TestServer::LetAnswersCome();
        Engine.advance(Step);
        m_Services.OnUpdate(eng::frameTime());
        m_Services.OnLateUpdate(eng::frameTime());
    }
}

} // namespace Corvane
