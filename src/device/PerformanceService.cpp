#include "device/PerformanceService.h"

#include "core/pools/CollectionsCache.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/data/Preferences.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/scenes/IScene.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace Corvane {

namespace {

const RegisterService<PerformanceService> Registered;

constexpr std::string_view ChosenKey = "Device.Details"; // devices differ: it isn't saved with the player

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
    ChooseDetails(ChosenDetails());
}

PerformanceDetails PerformanceService::ChosenDetails() const
{
    constexpr auto NotSet = static_cast<int64_t>(PerformanceDetails::NotSet);
    const int64_t chosen = eng::Preferences::current().integer(ChosenKey, NotSet);
    return chosen >= 0 && chosen <= 2 ? static_cast<PerformanceDetails>(chosen) : PerformanceDetails::NotSet;
}

void PerformanceService::ChooseDetails(PerformanceDetails details)
{
    const int memory = eng::App::current().memory();
    if (details != ChosenDetails()) {
        eng::Preferences::current().set(ChosenKey, static_cast<int>(details));
        eng::Preferences::current().save();
    }
    SetDetails(details == PerformanceDetails::NotSet ? Rate(memory) : details);
    if (memory > 0 || details != PerformanceDetails::NotSet) // else it's somebody who takes pictures
        eng::Window::setQuality(static_cast<int>(m_Details));
}

void PerformanceService::SetDetails(PerformanceDetails details)
{
    if (std::exchange(m_Details, details) == details)
        return;
    LightScene();
    for (size_t i = m_Listeners.size(); i-- > 0;)
        m_Listeners[i]->OnPerformanceChange(m_Details);
}

/// Back to its own light first: not all details need have an entry.
void PerformanceService::LightScene()
{
    if (!m_Scene || m_Scene->DetailsSetup.empty())
        return;
    eng::Scene& scene = eng::Scenes::current().active();
    std::erase_if(m_OwnLights, [](const Light& light) { return !light.Scene; });
    auto own = std::ranges::find(m_OwnLights, eng::Handle<eng::Scene>(&scene), &Light::Scene);
    if (own == m_OwnLights.end())
        own = m_OwnLights.insert(own, {&scene, scene.ambient, scene.shadow});
    scene.ambient = own->Ambient;
    scene.shadow = own->Shadow;
    m_Scene->SetPerformanceDetails(m_Details);
}

eng::Task<> PerformanceService::CleanUpMemory(PerformanceDetails onlyForDetailsOrLower)
{
    CollectionsCache::ClearAll();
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
    m_Scene = scene.GetSceneId().GetSettings();
    LightScene();
    eng::detach(CleanUpMemory(PerformanceDetails::Low));
}

} // namespace Corvane
