#include "ui/sceneries/SceneryOperation.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

ShowOperation::ShowOperation(
    const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data)
    : SceneryOperation(tools, std::move(data))
    , m_SceneryId(sceneryId)
    , m_Setting(*sceneryId.GetSettings())
    , m_At(at)
{
}

eng::Task<> ShowOperation::Process()
{
    const SceneSettingId currentScene = Scenes.GetCurrentSceneId();
    const SceneSettingId scene = m_Setting.AnyScene ? currentScene : m_Setting.SceneId;
    if (scene.IsEmpty())
        Report("Scenery.ShowOperation: Invalid SceneId in scenery " + m_SceneryId.ToString());
    if (m_Setting.ScreenId.IsEmpty())
        Report("Scenery.ShowOperation: Invalid ScreenId in scenery " + m_SceneryId.ToString());

    ForgetOldVisits();
    AddStackPath();
    ScreenHolder* current = CurrentHolder();
    if (current)
        current->ScreenWillChange();

    const uint64_t entry
        = Stack.Add(m_Setting.OnlyForInitLoad ? m_Setting.RegisterSceneryId : m_SceneryId, scene, m_At);
    try {
        const std::shared_ptr<ScreenItem> item
            = co_await (current && scene == currentScene ? ShowHere(*current) : ShowInScene(scene));
        Stack.SetReady(entry);
        Shown.succeed(item);
    } catch (...) {
        Stack.Remove(entry); // the player never got there
        throw;
    }
}

eng::Task<std::shared_ptr<ScreenItem>> ShowOperation::ShowHere(ScreenHolder& holder)
{
    const eng::Handle<ScreenHolder> screens(&holder);
    co_await screens->InitializeScreen(m_Setting.ScreenId);
    co_await screens->PrepareToShow(m_Setting.ScreenId, Data);
    co_return co_await screens->ShowAsync(m_Setting.ScreenId,
        m_At == SceneryStack::At::Top ? ScreenHolder::At::Top : ScreenHolder::At::UnderTop);
}

eng::Task<std::shared_ptr<ScreenItem>> ShowOperation::ShowInScene(SceneSettingId sceneId)
{
    const eng::Handle<ScreenHolder> old(CurrentHolder()); // may be unloaded with its scene
    const SceneRequest request = RequestFor(m_Setting, sceneId);
    const bool loading = Scenes.ShouldDoSomething(request);
    const SceneOperation load
        = Scenes.LoadScene(request, loading ? ISceneService::Switch::Yes : ISceneService::Switch::No);
    co_await load.Initialized;
    const eng::Handle<ScreenHolder> screens(&RequireHolder(sceneId));
    co_await screens->InitializeScreen(m_Setting.ScreenId);
    const eng::Task<> prepared = screens->PrepareToShow(m_Setting.ScreenId, Data);
    co_await load.Finished;
    co_await prepared;
    if (!loading)
        co_await Scenes.SwitchToScene(request);
    if (old && old != screens)
        old->HideTopScreen();
    if (request.Type == LoadingType::OnlyThisAndAdditiveAreLoaded)
        co_return screens->Show(m_Setting.ScreenId, ScreenHolder::At::Top);
    co_return co_await screens->ShowAsync(m_Setting.ScreenId,
        m_At == SceneryStack::At::Top ? ScreenHolder::At::Top : ScreenHolder::At::UnderTop);
}

void ShowOperation::ForgetOldVisits()
{
    for (const SceneryStackObject& forgotten : Stack.ForgetOldVisits(m_SceneryId))
        if (Stack.CountOf(forgotten.SceneryId) == 0)
            if (ScreenHolder* holder = Scenes.GetScreenHolder(forgotten.CurrentSceneId))
                eng::detach(holder->Close(forgotten.SceneryId->ScreenId, ScreenHolder::Closing::Fast));
}

void ShowOperation::AddStackPath()
{
    if (!m_Setting.AddStackPathBefore)
        return;
    for (const ScenerySettingId& id : m_Setting.AddStackPathSceneries)
        Stack.SetReady(Stack.Add(id, id->SceneId, SceneryStack::At::Top));
}

} // namespace Corvane
