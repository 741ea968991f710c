#include "device/IPerformanceService.h"
#include "engine/templates/SceneFile.h"
#include "framework/GameDependencyManager.h"
#include "framework/scenes/BaseScene.h"
#include "framework/scenes/SceneService.h"
#include "framework/scenes/SceneSetting.h"
#include "platform/IContentDeliveryService.h"

namespace Corvane {

eng::Task<> SceneService::Load(LoadedSceneContext& scene)
{
    scene.Scene = co_await eng::loadScene(scene.SceneId->SceneName, eng::SceneMode::Add,
        [operation = m_Operation.get()](float progress) { operation->Tell(progress); });
    if (&scene != m_BootLoadingScene)
        eng::Scenes::current().setActive(*scene.Scene);
}

eng::Task<> SceneService::MakeCurrent(LoadedSceneContext& scene)
{
    m_CurrentScene = &scene;
    co_return;
}

eng::Task<> SceneService::InitializeRoot(LoadedSceneContext& scene)
{
    for (const eng::Object* object : scene.Scene->roots())
        if (!scene.MainScene)
            scene.MainScene = object->get<BaseScene>();
    if (!scene.MainScene)
        throw eng::Error(
            eng::ErrorKind::InvalidData, "Scene object is missing in scene!!! " + scene.SceneId->SceneName);
    co_await scene.MainScene->Initialize(scene.SceneId, *m_Context);
    scene.IsInitialized = true;
}

eng::Task<> SceneService::Start(LoadedSceneContext& scene)
{
    co_await scene.MainScene->StartScene();
    if (scene.TellsGame)
        m_GameDependencyManager->SceneStarted(*scene.MainScene);
}

eng::Task<> SceneService::SetupBeforeActivate(LoadedSceneContext& scene)
{
    return scene.MainScene->SetupBeforeActivate(m_Operation->Data);
}

eng::Task<> SceneService::Show(LoadedSceneContext& scene)
{
    eng::Scenes::current().setActive(*scene.Scene);
    for (const auto& [object, wasOn] : std::exchange(scene.RootObjectsState, {}))
        if (object)
            object->setActive(wasOn);
    co_return;
}

eng::Task<> SceneService::Activate(LoadedSceneContext& scene)
{
    co_await Show(scene);
    scene.MainScene->Activate();
    scene.IsActive = true;
    if (scene.TellsGame)
        m_GameDependencyManager->SceneActivated(*scene.MainScene, m_Operation->Data);
}

eng::Task<> SceneService::DeActivate(LoadedSceneContext& scene)
{
    scene.MainScene->DeActivate();
    scene.IsActive = false;
    co_await Hide(scene);
    if (scene.TellsGame)
        m_GameDependencyManager->SceneDeActivated(*scene.MainScene);
}

eng::Task<> SceneService::Hide(LoadedSceneContext& scene)
{
    scene.RootObjectsState.clear();
    for (eng::Object* object : scene.Scene->roots()) {
        scene.RootObjectsState.emplace_back(object, object->isOn());
        object->setActive(false);
    }
    co_return;
}

eng::Task<> SceneService::Finish(LoadedSceneContext& scene)
{
    scene.MainScene->FinishScene();
    if (scene.TellsGame)
        m_GameDependencyManager->SceneFinished(*scene.MainScene);
    scene.MainScene->DeInitialize();
    co_return;
}

eng::Task<> SceneService::Unload(LoadedSceneContext& scene)
{
    const eng::Handle<eng::Scene> closed = scene.Scene;
    if (m_CurrentScene == &scene)
        m_CurrentScene = nullptr;
    if (m_BootLoadingScene == &scene)
        m_BootLoadingScene = nullptr;
    std::erase_if(m_LoadedScenes, [&scene](const auto& loaded) { return loaded.get() == &scene; });
    co_await eng::unloadScene(closed);
}

eng::Task<> SceneService::CleanUp(LoadedSceneContext&)
{
    if (auto* performance = m_Context->Services().Get<IPerformanceService>())
        co_await performance->CleanUpMemory(PerformanceDetails::High);
}

eng::Task<> SceneService::WaitForContent(LoadedSceneContext&)
{
    return m_ContentDelivery ? m_ContentDelivery->EnsureContentAsync() : eng::finished();
}

} // namespace Corvane
