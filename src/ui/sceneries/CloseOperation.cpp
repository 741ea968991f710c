#include "ui/sceneries/SceneryOperation.h"

namespace Corvane {

CloseOperation::CloseOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId, SceneryData data)
    : SceneryOperation(tools)
    , m_SceneryId(sceneryId)
    , m_Data(std::move(data))
{
}

eng::Task<> CloseOperation::Process()
{
    const SceneryStackObject* found = Stack.Find(m_SceneryId);
    if (!found)
        co_return; // an earlier request has closed it
    if (Stack.Count() == 1) {
        Report("Show Scenery id null!!! " + m_SceneryId.ToString());
        co_return;
    }
    const SceneryStackObject closed = *found;
    if (ScreenHolder* screens = Scenes.GetScreenHolder(closed.CurrentSceneId))
        if (!co_await screens->CanClose(closed.Visit))
            co_return;
    TellThatItWillChange();
    const Entries before = Stack.Entries();
    Stack.Remove(closed.Visit);
    Stack.HandToTop(m_Data);
    co_await Follow(before);
}

} // namespace Corvane
