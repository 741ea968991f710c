#include "ui/sceneries/SceneryOperation.h"

namespace Corvane {

CloseUntilOperation::CloseUntilOperation(const SceneryTools& tools, const ScenerySettingId& sceneryId,
    ISceneryService::Included included, SceneryData data)
    : SceneryOperation(tools)
    , m_SceneryId(sceneryId)
    , m_Included(included)
    , m_Data(std::move(data))
{
}

eng::Task<> CloseUntilOperation::Process()
{
    const SceneryStackObject* found = Stack.Find(m_SceneryId);
    if (!found) {
        Report("Scenery is not on stack!!! " + m_SceneryId.ToString());
        co_return;
    }
    const Entries before = Stack.Entries();
    const auto stay = found - Stack.Entries().data() + (m_Included == ISceneryService::Included::No ? 1 : 0);
    if (stay == 0) {
        Report(
            "You are closing all sceneries and no scenery will be active!!! Not supported now!!! CloseUntil:"
            + m_SceneryId.ToString());
        co_return;
    }
    TellThatItWillChange();
    Stack.GoBackTo(Entries(before.begin(), before.begin() + stay));
    Stack.HandToTop(m_Data);
    co_await Follow(before);
}

} // namespace Corvane
