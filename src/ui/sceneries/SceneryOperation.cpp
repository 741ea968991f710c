/*
 * Brings the screens in line with a changed stack, and undoes the change when that fails. An
 * operation such as ShowOperation copies the entries, edits the stack and awaits Follow, which
 * calls ShowTop. That prepares the top entry's screens, entering its scene if another one is
 * current, lets the scenes of the earlier entries rest, and only then opens the screens.
 */
#include "ui/sceneries/SceneryOperation.h"

#include "core/ICrashService.h"
#include "framework/Context.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

ShownScreen GetShown(const ISceneService& scenes, const SceneryStackObject& entry)
{
    ScreenHolder* screens = scenes.GetScreenHolder(entry.CurrentSceneId);
    return {screens ? screens->GetItem(entry.ScreenId, entry.Copy) : nullptr, entry.Visit};
}

SceneryOperation::SceneryOperation(const SceneryTools& tools)
    : Scenes(tools.Scenes)
    , Stack(tools.Stack)
    , m_CrashService(tools.CrashService)
    , m_LowLevelDevice(tools.LowLevelDevice)
{
}

void SceneryOperation::Fail(const std::exception_ptr& failure)
{
    Shown.fail(failure);
    Finished.succeed(); // the failure was reported; whoever waits goes on
}

void SceneryOperation::TellThatItWillChange() const
{
    if (ScreenHolder* screens = CurrentHolder())
        screens->ScreenWillChange();
}

eng::Task<> SceneryOperation::Follow(Entries before)
{
    // Kept for later because a catch block can't contain co_await, which showing the old top again
    // needs.
    std::exception_ptr failure;
    try {
        co_await ShowTop(before);
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure)
        co_return;
    const Entries failed = Stack.Entries();
    Stack.GoBackTo(std::move(before));
    const SceneryStackObject* top = Stack.FromTop(0);
    // Skipped while the restored top's scene is still the current one, or after a cancellation.
    // Should this second ShowTop throw, its exception reaches the caller instead of the first.
    if (top && top->CurrentSceneId != Scenes.GetCurrentSceneId() && !eng::isCancelled(failure))
        co_await ShowTop(failed); // its scene had made room for the other one
    std::rethrow_exception(failure);
}

eng::Task<> SceneryOperation::ShowTop(Entries before)
{
    // A copy, since the stack may change while this waits. The stack must not be empty here.
    const SceneryStackObject top = *Stack.FromTop(0);
    const SceneSettingId scene = top.CurrentSceneId;
    if (scene == Scenes.GetCurrentSceneId())
        co_await RequireHolder(scene).Prepare(Stack.ScreensOf(scene));
    else
        co_await EnterSceneOf(top);
    // ScreensOf reads the stack as it is now, so a scene that has lost all its entries gets an
    // empty list.
    for (const SceneryStackObject& entry : before)
        if (ScreenHolder* other = Scenes.GetScreenHolder(entry.CurrentSceneId);
            other && entry.CurrentSceneId != scene)
            other->Rest(Stack.ScreensOf(entry.CurrentSceneId));
    co_await RequireHolder(scene).Open(Stack.ScreensOf(scene));
}

/// The screens get ready while the scene does.
eng::Task<> SceneryOperation::EnterSceneOf(SceneryStackObject top)
{
    const ScenerySetting& setting = *top.SceneryId;
    // Has to outlive the awaits below, because the request holds its address.
    RuntimeDataDelivery data;
    for (const auto& record : top.Data.Records())
        data.Register(*record);
    const SceneRequest request{top.CurrentSceneId, setting.GetAdditiveScenes(m_LowLevelDevice),
        setting.GetScheme(m_LowLevelDevice), &data};
    const bool loading = Scenes.ShouldDoSomething(request);
    const SceneOperation load
        = Scenes.LoadScene(request, loading ? ISceneService::Switch::Yes : ISceneService::Switch::No);
    co_await load.Initialized;
    const eng::Task<> prepared
        = RequireHolder(top.CurrentSceneId).Prepare(Stack.ScreensOf(top.CurrentSceneId));
    co_await load.Finished;
    co_await prepared;
    // LoadScene was told not to switch in this case, so the switch follows here, once the screens
    // are prepared.
    if (!loading)
        co_await Scenes.SwitchToScene(request);
}

ScreenHolder& SceneryOperation::RequireHolder(const SceneSettingId& sceneId) const
{
    if (ScreenHolder* holder = Scenes.GetScreenHolder(sceneId))
        return *holder;
    throw eng::Error(eng::ErrorKind::InvalidState, "The scene has no screens: " + sceneId.ToString());
}

void SceneryOperation::Report(const std::string& what) const
{
    m_CrashService.LogException(FailureOf(what));
}

} // namespace Corvane
