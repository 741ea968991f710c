/*
 * Opens a scenery by putting it on the stack and letting Follow bring the screens in line. If the
 * scenery is already on top and no data came with the request, it answers at once and leaves the
 * stack alone. Otherwise the entry is marked ready and Shown succeeds only after Follow has ended
 * without an exception.
 */
#include "ui/sceneries/SceneryOperation.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

ShowOperation::ShowOperation(
    const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data)
    : SceneryOperation(tools)
    , m_SceneryId(sceneryId)
    , m_Setting(*sceneryId)
    , m_At(at)
    , m_Data(std::move(data))
{
}

eng::Task<> ShowOperation::Process()
{
    const SceneSettingId scene = m_Setting.AnyScene ? Scenes.GetCurrentSceneId() : m_Setting.SceneId;
    if (m_Data.IsEmpty() && Stack.TopId() == m_SceneryId) { // an earlier request has shown it
        Shown.succeed(GetShown(Scenes, *Stack.FromTop(0)));
        co_return;
    }
    if (scene.IsEmpty())
        Report("Scenery.ShowOperation: Invalid SceneId in scenery " + m_SceneryId.ToString());
    if (m_Setting.ScreenId.IsEmpty())
        Report("Scenery.ShowOperation: Invalid ScreenId in scenery " + m_SceneryId.ToString());

    TellThatItWillChange();
    // Copied before the first change, so that a failure also brings back forgotten visits and
    // removes the added path.
    const Entries before = Stack.Entries();
    Stack.ForgetOldVisits(m_SceneryId);
    AddStackPath(scene);
    const ScenerySettingId& registered
        = m_Setting.OnlyForInitLoad ? m_Setting.RegisterSceneryId : m_SceneryId;
    const SceneryStackObject entry
        = Stack.Add({registered, scene, m_Setting.ScreenId, std::move(m_Data)}, m_At);
    co_await Follow(before);
    Stack.SetReady(entry.Visit);
    Shown.succeed(GetShown(Scenes, entry));
}

void ShowOperation::AddStackPath(const SceneSettingId& scene)
{
    if (!m_Setting.AddStackPathBefore)
        return;
    // Marked ready at once, as these entries count as shown when the player goes back to them.
    // With H on the stack and a path of P, Q, opening S on top gives H, P, Q, S.
    for (const ScenerySettingId& id : m_Setting.AddStackPathSceneries)
        Stack.SetReady(
            Stack.Add({id, id->AnyScene ? scene : id->SceneId, id->ScreenId, {}}, SceneryStack::At::Top)
                .Visit);
}

} // namespace Corvane
