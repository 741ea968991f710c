#include "device/PerformanceService.h"

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/scenes/IScene.h"
#include "framework/scenes/SceneSetting.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace Corvane {

namespace {

const RegisterService<PerformanceService> Registered("GamePerformanceService");

PerformanceDetails Rate(int megabytes)
{
    if (megabytes <= 100) // unknown
        return PerformanceDetails::Medium;
    if (megabytes < 3500)
        return PerformanceDetails::Low;
    return megabytes < 8200 ? PerformanceDetails::Medium : PerformanceDetails::High;
}

} // namespace

PerformanceService::~PerformanceService()
{
    if (Current == this)
        Current = nullptr;
}

void PerformanceService::Initialize(IContext&)
{
    Current = this;
    const int memory = eng::App::current().memory();
    m_Details = Rate(memory);
    if (memory > 0) // else there is no window, but perhaps somebody who takes pictures
        eng::Window::setQuality(static_cast<int>(m_Details));
    for (size_t i = m_Listeners.size(); i-- > 0;)
        m_Listeners[i]->OnPerformanceChange(m_Details);
}

eng::Task<> PerformanceService::CleanUpMemory(PerformanceDetails onlyForDetailsOrLower)
{
    if (onlyForDetailsOrLower < m_Details || m_MemoryCleanUpRunning)
        co_return;
    m_MemoryCleanUpRunning = true;
    co_await eng::nextFrame(eng::life(lifeMark())); // what was destroyed in this one is there until its end
#ifdef __GLIBC__
    malloc_trim(0); // assets went with their last user; this gives their room back to the system
#endif
    m_MemoryCleanUpRunning = false;
}

void PerformanceService::Register(IPerformanceChangeListener& listener)
{
    if (std::find(m_Listeners.begin(), m_Listeners.end(), &listener) == m_Listeners.end())
        m_Listeners.push_back(&listener);
    listener.OnPerformanceChange(m_Details);
}

void PerformanceService::UnRegister(IPerformanceChangeListener& listener)
{
    std::erase(m_Listeners, &listener);
}

void PerformanceService::SceneActivated(IScene& scene, const DependencyLocator&)
{
    if (const SceneSetting* setting = scene.GetSceneId().GetSettings())
        setting->SetPerformanceDetails(m_Details);
    eng::detach(CleanUpMemory(PerformanceDetails::Low));
}

} // namespace Corvane
