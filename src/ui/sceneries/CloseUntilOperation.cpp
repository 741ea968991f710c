#include "ui/sceneries/SceneryOperation.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

CloseUntilOperation::CloseUntilOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId,
    ISceneryService::Included included, SceneryData data)
    : SceneryOperation(tools, std::move(data))
    , m_SceneryId(sceneryId)
    , m_Included(included)
{
}

eng::Task<> CloseUntilOperation::Process()
{
    if (!Stack.Find(m_SceneryId)) {
        Report("Scenery is not on stack!!! " + m_SceneryId.ToString());
        co_return;
    }
    std::vector<SceneryStackObject> closed;
    const SceneryStackObject* newTop = Stack.FromTop(0);
    for (; newTop->SceneryId != m_SceneryId; newTop = Stack.FromTop(closed.size()))
        closed.push_back(*newTop);
    if (m_Included == ISceneryService::Included::Yes) {
        closed.push_back(*newTop);
        newTop = Stack.FromTop(closed.size());
    }
    if (!newTop) {
        Report(
            "You are closing all sceneries and no scenery will be active!!! Not supported now!!! CloseUntil:"
            + m_SceneryId.ToString());
        co_return;
    }
    const SceneryStackObject top = *newTop;
    for (const SceneryStackObject& entry : closed)
        Stack.Remove(entry.Number);

    if (ScreenHolder* holder = CurrentHolder())
        holder->ScreenWillChange();
    const bool inOneScene = std::all_of(closed.begin(), closed.end(),
        [&](const SceneryStackObject& entry) { return entry.CurrentSceneId == top.CurrentSceneId; });
    if (inOneScene)
        co_await RequireHolder(top.CurrentSceneId)
            .CloseUntil(top.SceneryId->ScreenId, ScreenHolder::Closing::Fast);
    else
        co_await CloseAcrossScenes(std::move(closed), top);
}

eng::Task<> CloseUntilOperation::CloseAcrossScenes(
    std::vector<SceneryStackObject> closed, SceneryStackObject newTop)
{
    const ScreenSettingID shown = newTop.SceneryId->ScreenId;
    const SceneOperation load = Scenes.LoadScene(
        RequestFor(*newTop.SceneryId.GetSettings(), newTop.CurrentSceneId), ISceneService::Switch::Yes);
    co_await load.Initialized;
    const eng::Handle<ScreenHolder> screens(&RequireHolder(newTop.CurrentSceneId));
    const eng::Task<> others = screens->CloseUntil(shown, ScreenHolder::Closing::Fast);
    for (const SceneryStackObject& entry : closed)
        if (entry.CurrentSceneId != newTop.CurrentSceneId)
            if (ScreenHolder* holder = Scenes.GetScreenHolder(entry.CurrentSceneId))
                eng::detach(holder->Close(entry.SceneryId->ScreenId, ScreenHolder::Closing::Fast));
    co_await others;
    if (screens->IsOnStack(shown)) {
        co_await load.Finished;
        screens->ShowStackInstant();
        co_return;
    }
    co_await screens->InitializeScreen(shown);
    co_await screens->PrepareToShow(shown, Data);
    Shown.succeed(co_await screens->ShowAsync(shown, ScreenHolder::At::Top));
    co_await load.Finished;
}

} // namespace Corvane
