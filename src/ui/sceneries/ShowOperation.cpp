#include "ui/sceneries/SceneryOperation.h"
#include "ui/sceneries/ScenerySetting.h"

namespace Corvane {

ShowOperation::ShowOperation(
    const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryStack::At at, SceneryData data)
    : SceneryOperation(tools)
    , m_SceneryId(sceneryId)
    , m_Setting(*sceneryId.operator->())
    , m_At(at)
    , m_Data(std::move(data))
{
}

eng::Task<> ShowOperation::Process()
{
    const SceneSettingId scene = m_Setting.AnyScene ? Scenes.GetCurrentSceneId() : m_Setting.SceneId;
    if (Stack.TopId() == m_SceneryId) { // an earlier request has shown it
        Shown.succeed(Scenes.GetScreenHolder(scene)->GetTopItem());
        co_return;
    }
    if (scene.IsEmpty())
        Report("Scenery.ShowOperation: Invalid SceneId in scenery " + m_SceneryId.ToString());
    if (m_Setting.ScreenId.IsEmpty())
        Report("Scenery.ShowOperation: Invalid ScreenId in scenery " + m_SceneryId.ToString());

    TellThatItWillChange();
    const Entries before = Stack.Entries();
    Stack.ForgetOldVisits(m_SceneryId);
    AddStackPath();
    const ScenerySettingId& registered
        = m_Setting.OnlyForInitLoad ? m_Setting.RegisterSceneryId : m_SceneryId;
    const uint64_t entry = Stack.Add({registered, scene, m_Setting.ScreenId, std::move(m_Data)}, m_At);
    co_await Follow(before);
    Stack.SetReady(entry);
    Shown.succeed(Scenes.GetScreenHolder(scene)->GetItem(m_Setting.ScreenId));
}

void ShowOperation::AddStackPath()
{
    if (!m_Setting.AddStackPathBefore)
        return;
    for (const ScenerySettingId& id : m_Setting.AddStackPathSceneries)
        Stack.SetReady(Stack.Add({id, id->SceneId, id->ScreenId, {}}, SceneryStack::At::Top));
}

} // namespace Corvane
