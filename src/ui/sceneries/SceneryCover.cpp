#include "ui/sceneries/SceneryCover.h"

#include "engine/tasks/Wait.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

eng::Task<eng::Subscription> ShowCover(ISceneryService& sceneries, ScenerySettingId scenery)
{
    if (scenery.IsEmpty())
        co_return eng::Subscription();
    eng::Subscription close([&sceneries, scenery] { eng::detach(sceneries.Close(scenery)); });
    try {
        co_await sceneries.Show(scenery).WaitForShow();
    } catch (...) { // the service has reported it
        if (eng::isCancelled(std::current_exception()))
            throw;
    }
    co_return std::move(close);
}

} // namespace Corvane
