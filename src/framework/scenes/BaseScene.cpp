#include "framework/scenes/BaseScene.h"

#include "core/ICrashService.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Time.h"
#include "framework/IServiceProvider.h"

namespace Corvane {

eng::Task<> BaseScene::Initialize(SceneSettingId sceneId, IContext& gameContext)
{
    m_SceneSettingId = sceneId;
    m_SceneDependencyManager = std::make_unique<AppDependencyManager>(m_SceneContext);
    AppDependencyManager& manager = *m_SceneDependencyManager;
    m_SceneContext.SetServices(&manager);
    m_SceneContext.SetUserData(&gameContext.UserData());
    m_SceneContext.SetSettings(&gameContext.Settings());
    manager.SetCrashService(gameContext.Services().Get<ICrashService>());

    for (Locatable* service : gameContext.Services().GetAllBase())
        manager.DependencyLocator::Register(*service);
    manager.DependencyLocator::Register(*this);
    ServiceFactory services;
    RegisterServices(services);
    AddInstallers(services);
    for (IServiceProvider* provider : gameContext.Services().GetAll<IServiceProvider>())
        provider->CreateServices(object(), services);
    manager.Register(std::move(services));
    co_await manager.Initialize();
}

void BaseScene::AddInstallers(ServiceFactory& services) const
{
    std::vector<ISceneInstaller*> installers;
    for (const eng::Object* root : object().scene()->roots())
        root->below(installers, eng::Inactive::Include);
    for (ISceneInstaller* installer : installers)
        services.Add(*installer);
}

eng::Task<> BaseScene::StartScene()
{
    return m_SceneDependencyManager->Start();
}

eng::Task<> BaseScene::SetupBeforeActivate(const DependencyLocator& dataDelivery)
{
    return m_SceneDependencyManager->SetupBeforeActivate(dataDelivery);
}

void BaseScene::Activate()
{
    if (!m_SceneDependencyManager->IsActivated())
        m_SceneDependencyManager->Activate();
}

void BaseScene::DeActivate()
{
    if (m_SceneDependencyManager->IsActivated())
        m_SceneDependencyManager->DeActivate();
}

void BaseScene::FinishScene()
{
    if (m_SceneDependencyManager->IsStarted())
        m_SceneDependencyManager->Finish();
}

void BaseScene::DeInitialize()
{
    if (m_SceneDependencyManager->IsInitialized())
        m_SceneDependencyManager->DeInitialize();
}

void BaseScene::update()
{
    if (m_SceneDependencyManager && m_SceneDependencyManager->IsActivated())
        m_SceneDependencyManager->OnUpdate(eng::frameTime());
}

void BaseScene::lateUpdate()
{
    if (m_SceneDependencyManager && m_SceneDependencyManager->IsActivated())
        m_SceneDependencyManager->OnLateUpdate(eng::frameTime());
}

} // namespace Corvane
