#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Scene.h"
#include "engine/tasks/Promise.h"
#include "framework/Context.h"
#include "framework/scenes/ILoadingOperation.h"
#include "framework/scenes/ISceneService.h"

namespace Corvane {

class BaseScene;
class GameDependencyManager;
class IContentDeliveryService;
class SceneSettingsCollection;

/// Takes scenes through their lives. Every request is a plan: a list of steps, each with one scene. A scene
/// that fails in one is reported and left out of the others; if it was the one asked for, the player stays
/// where they were.
class SceneService final : public ISceneService, public IContextProvider, public IInitializeWithContext {
public:
    SceneService();
    ~SceneService() override;
    void Initialize(IContext& context) override;

    SceneSettingId GetCurrentSceneId() const override;
    IContext* GetCurrentSceneContext() const override; // the game's before the first scene
    ScreenHolder* GetScreenHolder(const SceneSettingId& sceneId) const override;
    bool ShouldDoSomething(const SceneRequest& request) const override;
    SceneOperation LoadScene(const SceneRequest& request, Switch switchToScene) override;
    eng::Task<> SwitchToScene(const SceneRequest& request) override;

    // --- for the start and the end of the game
    eng::Task<> InitFirstScene(); // services may not have started yet
    eng::Task<> StartFirstScene();
    eng::Task<> ShowBootLoadingScene(); // what covers the first scene, if anything does
    eng::Task<> HideBootLoadingScene(); // nothing when a load has taken it over
    void CloseAll();

private:
    /// A scene that is open, or about to be.
    struct LoadedSceneContext {
        SceneSettingId SceneId;
        eng::Handle<eng::Scene> Scene;
        eng::Handle<BaseScene> MainScene;
        bool IsCover = false; // a loading scene: nobody can ask for it
        bool TellsGame = true; // game services hear of it
        bool IsInitialized = false;
        bool IsActive = false;
        std::vector<std::pair<eng::Handle<eng::Object>, bool>> RootObjectsState; // while they are hidden
    };
    using Step = eng::Task<> (SceneService::*)(LoadedSceneContext&);
    struct Job {
        Step Run;
        LoadedSceneContext* Scene;
        float LoadProgressWeight = 0;
    };
    struct Operation {
        std::vector<Job> Jobs;
        RuntimeDataDelivery Data; // for the scenes
        LoadingOperation Progress;
        LoadedSceneContext* Target = nullptr;
        eng::Promise<> Initialized, Finished;
        float AllWeights = 0, DoneWeights = 0, RunningWeight = 0;

        void Tell(float shareOfRunning); // to those who listen to the progress
    };

    Operation& Begin(const DependencyLocator* dataDelivery = nullptr);
    void Add(LoadedSceneContext& scene, std::initializer_list<std::pair<Step, float>> steps) const;
    void PlanLoad(const SceneRequest& request, Switch switchToScene);
    LoadedSceneContext* PlanCover(const SceneSettingId& cover);
    eng::Task<> Run(); // the plan; ends with it
    eng::Task<> Execute();
    eng::Task<std::exception_ptr> ExecuteJobs(Operation& operation); // the failure of the target
    eng::Task<> GoBackTo(LoadedSceneContext& scene);

    LoadedSceneContext& New(const SceneSettingId& sceneId);
    LoadedSceneContext* Find(const SceneSettingId& sceneId) const; // no covers
    bool Exists(const LoadedSceneContext* scene) const;

    // --- steps
    eng::Task<> Load(LoadedSceneContext& scene);
    eng::Task<> MakeCurrent(LoadedSceneContext& scene);
    eng::Task<> InitializeRoot(LoadedSceneContext& scene);
    eng::Task<> Start(LoadedSceneContext& scene);
    eng::Task<> SetupBeforeActivate(LoadedSceneContext& scene);
    eng::Task<> Show(LoadedSceneContext& scene); // its objects only
    eng::Task<> Activate(LoadedSceneContext& scene);
    eng::Task<> DeActivate(LoadedSceneContext& scene);
    eng::Task<> Hide(LoadedSceneContext& scene);
    eng::Task<> Finish(LoadedSceneContext& scene);
    eng::Task<> Unload(LoadedSceneContext& scene); // the context is gone after it
    eng::Task<> CleanUp(LoadedSceneContext& scene);
    eng::Task<> WaitForContent(LoadedSceneContext& scene);

    std::vector<std::unique_ptr<LoadedSceneContext>> m_LoadedScenes; // in the order of their opening
    LoadedSceneContext* m_CurrentScene = nullptr;
    LoadedSceneContext* m_BootLoadingScene = nullptr;
    std::unique_ptr<Operation> m_Operation; // the one that runs

    IContext* m_Context = nullptr;
    GameDependencyManager* m_GameDependencyManager = nullptr;
    IContentDeliveryService* m_ContentDelivery = nullptr;
};

} // namespace Corvane
