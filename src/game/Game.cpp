#include "game/Game.h"

#include "core/ICrashService.h"
#include "engine/app/App.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Time.h"
#include "framework/GameMessageChannels.h"
#include "framework/commands/ICommandService.h"
#include "framework/scenes/SceneService.h"
#include "framework/scenes/SceneSetting.h"
#include "game/GameServices.h"
#include "platform/IAnalyticService.h"
#include "platform/IContentDeliveryService.h"
#include "platform/IPrivacyService.h"
#include "settings/SettingsManager.h"
#include "ui/ILanguageFonts.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"

namespace Corvane {

void Game::created()
{
    if (s_Instance) {
        eng::logError("Game object is already exist! Destroying!!!", this);
        eng::destroy(&object());
        return;
    }
    s_Instance = this;
    eng::keep(object());
    m_DependencyManager = std::make_unique<GameDependencyManager>(m_GameContext);
    m_GameContext.SetServices(m_DependencyManager.get());
    RegisterGameServices(*m_DependencyManager);
    eng::setFailureHandler([&reports = Service<ICrashService>()](const auto& failure,
                               const eng::Thing* about) { reports.LogException(failure, {}, about); });
    Messages::Subscribe(GameMessageChannels::GAMEPLAY_RUNNING, {this, &Game::OnGameplayRunning});
    eng::App::current().ending.add({this, &Game::ShutDown});
    eng::detach(StartFlow());
}

// --- the start

eng::Task<> Game::StartFlow()
{
    constexpr Step steps[] = {
        {"preparing the cloud and asking for consent", &Game::PrepareCloud, Needed::Yes},
        {"initialising the services and loading the settings", &Game::InitializeServices, Needed::Yes},
        {"opening the first scene", &Game::OpenFirstScene, Needed::Yes},
        {"fetching the content", &Game::LoadContent, Needed::Yes},
        {"signing in", &Game::SignIn, Needed::No}, // then this device plays for itself
        {"loading the player", &Game::LoadPlayer, Needed::Yes},
        {"starting the services", &Game::StartServices, Needed::Yes},
        {"showing the first scenery", &Game::ShowFirstScenery, Needed::Yes},
    };
    for (const Step& step : steps) {
        std::exception_ptr failure;
        try {
            co_await (this->*step.Take)();
        } catch (...) {
            failure = std::current_exception();
        }
        if (failure && (eng::isCancelled(failure) || !GoOnAfter(failure, step)))
            co_return;
    }
}

bool Game::GoOnAfter(const std::exception_ptr& failure, const Step& step)
{
    const std::string when = "while " + std::string(step.Name) + ": ";
    Service<ICrashService>().LogException(failure, "The game's start failed " + when);
    if (step.IsNeeded == Needed::Yes) {
        m_DependencyManager->GameStartFailed();
        if (Service<IContentDeliveryService>().LastFailure() != ContentDeliveryFailure::Fatal)
            eng::App::current().fail(when + eng::describe(failure)); // else the loading picture tells it
    }
    return step.IsNeeded == Needed::No;
}

eng::Task<> Game::PrepareCloud()
{
    co_await Service<IFirebaseService>().CheckIntegrity();
    Service<IPrivacyService>().DisableFirebaseCollection();
    Service<IFirebaseService>().CreateApp();
    co_await Service<IPrivacyService>().ResolveStartupAsync(m_GameContext);
}

eng::Task<> Game::InitializeServices()
{
    co_await m_DependencyManager->Initialize();
    m_GameContext.SetUserData(&Service<IUser>().GetDataLocator());
    SettingsManager::LoadSetting();
    m_GameContext.SetSettings(&SettingsManager::Locator());
}

eng::Task<> Game::OpenFirstScene()
{
    return Service<SceneService>().InitFirstScene();
}

eng::Task<> Game::LoadContent()
{
    co_await Service<ILanguageFonts>().LoadEarly(); // the loading picture speaks to the player
    co_await Service<SceneService>().ShowBootLoadingScene();
    co_await Service<IContentDeliveryService>().EnsureContentAsync();
    ReadFirstScenery();
}

void Game::ReadFirstScenery()
{
    const auto* sceneries = m_GameContext.Settings().Require<GameScenerySettingCollection>();
    const ScenerySetting& first = *sceneries->FirstScenery;
    m_FirstScene = eng::load<eng::SceneFile>("scenes/" + first.SceneId->SceneName);
    m_FirstScreen = eng::load<eng::Object>(first.ScreenId->ScreenTemplate);
}

eng::Task<> Game::SignIn()
{
    auto& authentication = Service<IAuthenticateService>();
    auto& cloud = Service<IFirebaseService>();
    co_await authentication.Authenticate(!Service<IUser>().HasLocalUserData());
    cloud.Init(false, false);
    co_await cloud.SignIn(authentication.GetAuthCode(), "", authentication.IsAuthenticated());
}

eng::Task<> Game::LoadPlayer()
{
    co_await Service<IUser>().Load(true);
    Service<IUser>().Migrate(m_GameContext);
    Service<IAuthenticateService>().Save();
}

eng::Task<> Game::StartServices()
{
    const RuntimeDataDelivery nothing;
    co_await m_DependencyManager->Start();
    co_await m_DependencyManager->SetupBeforeActivate(nothing);
    m_DependencyManager->Activate();
    m_Started = true;
    co_await Service<SceneService>().StartFirstScene();
    Service<IUserSave>().Save();
    eng::Preferences::current().save();
}

eng::Task<> Game::ShowFirstScenery()
{
    const auto* sceneries = m_GameContext.Settings().Require<GameScenerySettingCollection>();
    // They may lead into another scene, and only one can come or go at a time.
    const eng::Subscription noCommands = Service<ICommandService>().Block();
    co_await Service<ISceneryService>().Show(sceneries->FirstScenery).WaitForShow();
    m_FirstScene.release();
    m_FirstScreen.release();
    Service<IAnalyticService>().LogGameLogin(AnalyticModuleType::All);
    co_await Service<SceneService>().HideBootLoadingScene();
    m_DependencyManager->GameStarted();
}

// --- running

void Game::update()
{
    if (m_Started)
        m_DependencyManager->OnUpdate(eng::frameTime());
}

void Game::lateUpdate()
{
    if (m_Started)
        m_DependencyManager->OnLateUpdate(eng::frameTime());
}

void Game::OnGameplayRunning(bool gameplayRunning)
{
    if (m_Started)
        m_DependencyManager->OnGameplayRunning(gameplayRunning);
}

// --- the end

void Game::ShutDown()
{
    GameDependencyManager& services = *m_DependencyManager;
    m_Started = false;
    Service<SceneService>().CloseAll();
    if (services.IsActivated())
        services.DeActivate();
    if (services.IsStarted())
        services.Finish();
    if (services.IsInitialized())
        services.DeInitialize();
}

void Game::destroyed()
{
    if (!m_DependencyManager)
        return;
    eng::setFailureHandler({});
    m_DependencyManager.reset();
    SettingsManager::Unload();
}

} // namespace Corvane
