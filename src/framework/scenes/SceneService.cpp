#include "framework/scenes/SceneService.h"

#include "engine/base/Log.h"
#include "framework/GameDependencyManager.h"
#include "framework/RegisterService.h"
#include "framework/scenes/BaseScene.h"
#include "framework/scenes/SceneSetting.h"
#include "platform/IContentDeliveryService.h"

namespace Corvane {

namespace {

const RegisterService<SceneService> Registered;

/// Throws for a scene that no settings describe: asked too late, it would leave an operation running for
/// ever.
void RequireKnown(const SceneRequest& request)
{
    if (const SceneSettingId& cover = request.SceneId->LoadingScene; !cover.IsEmpty())
        static_cast<void>(*cover);
    for (const SceneSettingId& id : request.AdditiveScenes)
        static_cast<void>(*id);
}

} // namespace

SceneService::SceneService() = default;
SceneService::~SceneService() = default;

void SceneService::Initialize(IContext& context)
{
    m_Context = &context;
    m_GameDependencyManager = context.Services().Require<GameDependencyManager>();
    m_ContentDelivery = context.Services().Get<IContentDeliveryService>();
}

// --- asking

SceneService::LoadedSceneContext* SceneService::Find(const SceneSettingId& sceneId) const
{
    for (const auto& scene : m_LoadedScenes)
        if (!scene->IsCover && scene->SceneId == sceneId)
            return scene.get();
    return nullptr;
}

bool SceneService::Exists(const LoadedSceneContext* scene) const
{
    return std::any_of(m_LoadedScenes.begin(), m_LoadedScenes.end(),
        [scene](const auto& loaded) { return loaded.get() == scene; });
}

SceneSettingId SceneService::GetCurrentSceneId() const
{
    return m_CurrentScene ? m_CurrentScene->SceneId : SceneSettingId();
}

IContext* SceneService::GetCurrentSceneContext() const
{
    const bool isReady = m_CurrentScene && m_CurrentScene->IsInitialized;
    return isReady ? &m_CurrentScene->MainScene->GetContext() : m_Context;
}

ScreenHolder* SceneService::GetScreenHolder(const SceneSettingId& sceneId) const
{
    const LoadedSceneContext* scene = Find(sceneId);
    return scene && scene->MainScene ? scene->MainScene->GetScreenHolder() : nullptr;
}

bool SceneService::ShouldDoSomething(const SceneRequest& request) const
{
    if (!Find(request.SceneId))
        return true;
    if (request.Type == LoadingType::AdditivelyLoadThisAndAdditive)
        return false;
    const auto loaded = std::count_if(
        m_LoadedScenes.begin(), m_LoadedScenes.end(), [](const auto& scene) { return !scene->IsCover; });
    return loaded != static_cast<ptrdiff_t>(request.AdditiveScenes.size() + 1)
        || !std::all_of(request.AdditiveScenes.begin(), request.AdditiveScenes.end(),
            [this](const SceneSettingId& id) { return Find(id); });
}

// --- planning

SceneService::LoadedSceneContext& SceneService::New(const SceneSettingId& sceneId)
{
    m_LoadedScenes.push_back(std::make_unique<LoadedSceneContext>());
    m_LoadedScenes.back()->SceneId = sceneId;
    return *m_LoadedScenes.back();
}

SceneService::Operation& SceneService::Begin(const DependencyLocator* dataDelivery)
{
    if (m_Operation)
        throw eng::Error(eng::ErrorKind::InvalidState, "another scene is still being opened or closed");
    m_Operation = std::make_unique<Operation>();
    m_Operation->Data.Register(m_Operation->Progress);
    if (dataDelivery)
        for (Locatable* object : dataDelivery->GetAllBase())
            m_Operation->Data.Register(*object);
    return *m_Operation;
}

void SceneService::Add(LoadedSceneContext& scene, std::initializer_list<std::pair<Step, float>> steps) const
{
    for (const auto& [step, weight] : steps)
        m_Operation->Jobs.push_back({step, &scene, weight});
}

SceneService::LoadedSceneContext* SceneService::PlanCover(const SceneSettingId& cover)
{
    if (cover.IsEmpty())
        return nullptr;
    LoadedSceneContext* scene = m_BootLoadingScene;
    if (scene && scene->SceneId == cover) {
        m_BootLoadingScene = nullptr; // it is shown already, and this load closes it
        scene->TellsGame = true;
        scene->MainScene->DeActivate();
    } else {
        scene = &New(cover);
        scene->IsCover = true;
        Add(*scene,
            {{&SceneService::Load, 0.f}, {&SceneService::InitializeRoot, 0.f}, {&SceneService::Start, 0.f}});
    }
    Add(*scene, {{&SceneService::SetupBeforeActivate, 0.f}, {&SceneService::Activate, 0.f}});
    return scene;
}

void SceneService::PlanLoad(const SceneRequest& request, Switch switchToScene)
{
    constexpr float Long = 1, Short = 0; // shares of the progress
    const bool isAlone = request.Type == LoadingType::OnlyThisAndAdditiveAreLoaded;
    const bool shouldLoad = ShouldDoSomething(request);
    const std::vector<SceneSettingId>& additive = request.AdditiveScenes;
    std::vector<LoadedSceneContext*> unneeded;
    if (isAlone && shouldLoad)
        for (const auto& scene : m_LoadedScenes)
            if (!scene->IsCover && scene->SceneId != request.SceneId
                && std::find(additive.begin(), additive.end(), scene->SceneId) == additive.end())
                unneeded.push_back(scene.get());

    LoadedSceneContext* cover = shouldLoad ? PlanCover(request.SceneId->LoadingScene) : nullptr;
    LoadedSceneContext* known = Find(request.SceneId);
    LoadedSceneContext& target = known ? *known : New(request.SceneId);
    m_Operation->Target = &target;

    if (isAlone && cover)
        Add(target, {{&SceneService::WaitForContent, Short}});
    if (switchToScene == Switch::Yes && m_CurrentScene)
        Add(*m_CurrentScene, {{&SceneService::DeActivate, Short}});
    for (LoadedSceneContext* scene : unneeded)
        Add(*scene, {{&SceneService::Finish, Short}, {&SceneService::Unload, Long}});

    if (!known)
        Add(target, {{&SceneService::Load, Long}});
    if (switchToScene == Switch::Yes || (isAlone && !known))
        Add(target, {{&SceneService::MakeCurrent, Short}});
    if (!known)
        Add(target, {{&SceneService::InitializeRoot, Long}, {&SceneService::Start, Long}});
    if (isAlone && shouldLoad)
        for (const SceneSettingId& id : additive)
            if (!Find(id))
                Add(New(id),
                    {{&SceneService::Load, Long}, {&SceneService::InitializeRoot, Long},
                        {&SceneService::Start, Long}, {&SceneService::Hide, Short}});

    Add(target, {{&SceneService::SetupBeforeActivate, Short}});
    if (switchToScene == Switch::Yes)
        Add(target, {{&SceneService::Activate, Short}});
    if (cover)
        Add(*cover,
            {{&SceneService::DeActivate, Short}, {&SceneService::Finish, Short},
                {&SceneService::Unload, Short}});
    if (shouldLoad)
        Add(target, {{&SceneService::CleanUp, Short}});
}

// --- carrying out

SceneOperation SceneService::LoadScene(const SceneRequest& request, Switch switchToScene)
{
    if (request.SceneId == GetCurrentSceneId())
        return {eng::finished(), eng::finished()};
    RequireKnown(request);
    const Operation& operation = Begin(request.DataDelivery);
    PlanLoad(request, switchToScene);
    const eng::Task<> initialized = operation.Initialized.task();
    eng::detach(initialized, [](const std::exception_ptr&) { }); // `Finished` tells it too
    return {initialized, Run()};
}

eng::Task<> SceneService::SwitchToScene(const SceneRequest& request)
{
    if (request.SceneId == GetCurrentSceneId())
        return eng::finished();
    LoadedSceneContext* target = Find(request.SceneId);
    if (!target)
        throw eng::Error(
            eng::ErrorKind::Argument, "SwitchToScene: Scene is Not loaded " + request.SceneId.ToString());
    Operation& operation = Begin(request.DataDelivery);
    operation.Target = target;
    if (m_CurrentScene)
        Add(*m_CurrentScene, {{&SceneService::DeActivate, 0.f}});
    Add(*target, {{&SceneService::MakeCurrent, 0.f}, {&SceneService::Activate, 0.f}});
    return Run();
}

eng::Task<> SceneService::Run()
{
    const eng::Task<> finished = m_Operation->Finished.task();
    eng::detach(Execute());
    return finished;
}

eng::Task<> SceneService::Execute()
{
    LoadedSceneContext* const left = m_CurrentScene;
    std::exception_ptr failure;
    try {
        failure = co_await ExecuteJobs(*m_Operation);
    } catch (...) {
        m_Operation.reset(); // the program ends: whoever waits is told while all services stand
        throw;
    }
    if (failure && Exists(left) && !left->IsActive)
        co_await GoBackTo(*left);
    if (m_CurrentScene)
        eng::Scenes::current().setActive(*m_CurrentScene->Scene);
    const std::unique_ptr<Operation> ended = std::move(m_Operation); // whoever waits may begin the next one
    if (failure) {
        ended->Initialized.fail(failure);
        ended->Finished.fail(failure);
    } else {
        ended->Initialized.succeed();
        ended->Finished.succeed();
    }
}

void SceneService::Operation::Tell(float shareOfRunning)
{
    if (RunningWeight > 0)
        Progress.SetProgress((DoneWeights + RunningWeight * shareOfRunning) / AllWeights);
}

eng::Task<std::exception_ptr> SceneService::ExecuteJobs(Operation& operation)
{
    for (const Job& job : operation.Jobs)
        operation.AllWeights += job.LoadProgressWeight;
    std::vector<LoadedSceneContext*> failed;
    std::exception_ptr targetFailure;
    for (const Job& job : operation.Jobs) {
        if (std::find(failed.begin(), failed.end(), job.Scene) != failed.end())
            continue;
        operation.RunningWeight = job.LoadProgressWeight;
        try {
            co_await (this->*job.Run)(*job.Scene);
        } catch (...) {
            const std::exception_ptr failure = std::current_exception();
            if (eng::isCancelled(failure))
                throw; // the program ends
            failed.push_back(job.Scene);
            if (job.Scene == operation.Target)
                targetFailure = failure;
            else
                eng::reportFailure(failure);
        }
        operation.Tell(1);
        operation.DoneWeights += std::exchange(operation.RunningWeight, 0.f);
        if (operation.Target && operation.Target->IsInitialized)
            operation.Initialized.succeed();
    }
    for (LoadedSceneContext* scene : failed)
        if (Exists(scene) && !scene->IsInitialized)
            co_await Unload(*scene);
    co_return targetFailure;
}

eng::Task<> SceneService::GoBackTo(LoadedSceneContext& scene)
{
    co_await MakeCurrent(scene);
    co_await Activate(scene);
}

// --- the start and the end of the game

eng::Task<> SceneService::InitFirstScene()
{
    const auto* settings = m_Context->Settings().Require<SceneSettingsCollection>();
    if (!settings->InitScene.IsValid())
        throw eng::Error(eng::ErrorKind::InvalidData, "the scene settings name no first scene");
    Operation& operation = Begin();
    operation.Target = &New(settings->InitScene);
    Add(*operation.Target,
        {{&SceneService::Load, 0.f}, {&SceneService::MakeCurrent, 0.f},
            {&SceneService::InitializeRoot, 0.f}});
    return Run();
}

eng::Task<> SceneService::StartFirstScene()
{
    Operation& operation = Begin();
    operation.Target = m_CurrentScene;
    Add(*operation.Target,
        {{&SceneService::Start, 0.f}, {&SceneService::SetupBeforeActivate, 0.f},
            {&SceneService::Activate, 0.f}});
    return Run();
}

eng::Task<> SceneService::ShowBootLoadingScene()
{
    const SceneSettingId cover = m_CurrentScene->SceneId->LoadingScene;
    if (m_BootLoadingScene || cover.IsEmpty())
        return eng::finished();
    Begin().Data.UnregisterAll(); // this cover outlives the plan: there is no progress to show
    m_BootLoadingScene = PlanCover(cover);
    m_BootLoadingScene->TellsGame = false; // their services may not have started
    return Run();
}

eng::Task<> SceneService::HideBootLoadingScene()
{
    if (!m_BootLoadingScene)
        return eng::finished();
    Begin();
    Add(*std::exchange(m_BootLoadingScene, nullptr),
        {{&SceneService::DeActivate, 0.f}, {&SceneService::Finish, 0.f}, {&SceneService::Unload, 0.f}});
    return Run();
}

void SceneService::CloseAll()
{
    for (const auto& scene : m_LoadedScenes) {
        if (!scene->MainScene)
            continue;
        scene->MainScene->DeActivate();
        scene->MainScene->FinishScene();
        scene->MainScene->DeInitialize();
    }
    m_LoadedScenes.clear();
    m_CurrentScene = m_BootLoadingScene = nullptr;
}

} // namespace Corvane
