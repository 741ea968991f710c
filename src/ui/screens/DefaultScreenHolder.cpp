/*
 * Connects a screen holder to its scene's services: it sets the holder up with a loader, registers
 * the transparency receivers and listens for input blocking. From high memory usage upwards it
 * unloads unused screens.
 */
#include "ui/screens/DefaultScreenHolder.h"

#include "device/IPerformanceService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/screens/ScreenLoader.h"

namespace Corvane {

void DefaultScreenHolder::Initialize(IContext& context)
{
    const DependencyLocator& services = context.Services();
    SetUp(context, std::make_unique<ScreenLoader>(), services.Get<IPerformanceService>());
    for (IScreenTransparency* receiver : services.GetAll<IScreenTransparency>())
        RegisterTransparency(*receiver);
    m_InputBlocking
        = services.Require<IInputBlockingService>()->Listen({this, &DefaultScreenHolder::SetBlockingStatus});
}

void DefaultScreenHolder::DeInitialize()
{
    // Ended first, so that no blocking change reaches the holder during or after its teardown.
    m_InputBlocking.end();
    TearDown();
}

void DefaultScreenHolder::OnMemoryUsageChanged(MemoryUsage usage)
{
    if (usage >= MemoryUsage::High)
        UnloadUnusedScreens();
}

} // namespace Corvane
