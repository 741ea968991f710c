#include "ui/sceneries/SceneryOperation.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

CloseOperation::CloseOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryData data)
    : SceneryOperation(tools, std::move(data))
    , m_SceneryId(sceneryId)
{
}

eng::Task<> CloseOperation::Process()
{
    const SceneryStackObject* closed = Stack.Find(m_SceneryId);
    if (!closed)
        return eng::finished(); // an earlier request has closed it
    if (closed != Stack.FromTop(0))
        return CloseCovered(*closed);
    if (const SceneryStackObject* revealed = Stack.FromTop(1))
        return CloseTop(*closed, *revealed);
    Report("Show Scenery id null!!! " + m_SceneryId.ToString());
    return eng::finished();
}

eng::Task<> CloseOperation::CloseCovered(SceneryStackObject closed)
{
    const ScreenSettingID screen = closed.SceneryId->ScreenId;
    const eng::Handle<ScreenHolder> holder(Scenes.GetScreenHolder(closed.CurrentSceneId));
    if (!holder || !co_await holder->CanClose(screen))
        co_return;
    holder->ScreenWillChange();
    Stack.Remove(closed.Number);
    co_await holder->Close(screen, ScreenHolder::Closing::Fast);
}

eng::Task<> CloseOperation::CloseTop(SceneryStackObject closed, SceneryStackObject revealed)
{
    const eng::Handle<ScreenHolder> holder(&RequireHolder(closed.CurrentSceneId));
    const ScreenSettingID screen = closed.SceneryId->ScreenId;
    if (!co_await holder->CanClose(screen))
        co_return;
    holder->ScreenWillChange();
    Stack.Remove(closed.Number);
    if (!holder->IsOnTop(screen))
        Report("CloseScreen " + screen.ToString() + " is not on top. Close scenery "
            + closed.SceneryId.ToString() + " show scenery " + revealed.SceneryId.ToString() + ".");
    if (revealed.CurrentSceneId == closed.CurrentSceneId)
        co_await RevealHere(closed, revealed);
    else
        co_await GoBackToScene(closed, revealed);
}

eng::Task<> CloseOperation::RevealHere(SceneryStackObject closed, SceneryStackObject revealed)
{
    const eng::Handle<ScreenHolder> holder(&RequireHolder(closed.CurrentSceneId));
    const ScreenSettingID screen = closed.SceneryId->ScreenId;
    const ScreenSettingID shown = revealed.SceneryId->ScreenId;
    if (const int position = Stack.PositionInScene(closed); position >= 0) {
        holder->MoveScreen(screen, position); // it's open a second time further down
        co_return;
    }
    if (!holder->IsOnStack(shown)) {
        co_await holder->InitializeScreen(shown);
        co_await holder->PrepareToShow(shown, Data);
        Shown.succeed(holder->Show(shown, ScreenHolder::At::UnderTop));
    }
    co_await holder->Close(screen, ScreenHolder::Closing::Normal);
}

eng::Task<> CloseOperation::GoBackToScene(SceneryStackObject closed, SceneryStackObject revealed)
{
    const eng::Handle<ScreenHolder> old(&RequireHolder(closed.CurrentSceneId));
    const ScreenSettingID shown = revealed.SceneryId->ScreenId;
    const SceneRequest request = RequestFor(*revealed.SceneryId.GetSettings(), revealed.CurrentSceneId);
    const bool loading = Scenes.ShouldDoSomething(request);
    const SceneOperation load
        = Scenes.LoadScene(request, loading ? ISceneService::Switch::Yes : ISceneService::Switch::No);
    co_await load.Initialized;
    const eng::Handle<ScreenHolder> screens(&RequireHolder(revealed.CurrentSceneId));
    const bool isOpen = screens->IsOnTop(shown);
    if (!isOpen) {
        co_await screens->InitializeScreen(shown);
        co_await screens->PrepareToShow(shown, Data);
    }
    co_await load.Finished;
    if (!loading)
        co_await Scenes.SwitchToScene(request);
    if (isOpen)
        screens->ShowStackInstant();
    else
        Shown.succeed(screens->Show(shown, ScreenHolder::At::Top));

    if (!old)
        co_return;
    const ScreenSettingID screen = closed.SceneryId->ScreenId;
    if (const int position = Stack.PositionInScene(closed); position >= 0)
        old->MoveScreen(screen, position);
    else
        co_await old->Close(screen, ScreenHolder::Closing::Fast);
}

} // namespace Corvane
