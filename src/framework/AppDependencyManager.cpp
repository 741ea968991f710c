#include "framework/AppDependencyManager.h"

#include "engine/app/App.h"

namespace Corvane {

AppDependencyManager::AppDependencyManager(IContext& context)
    : DependencyManager(context, Diagnostics::ReportSlowStarts)
{
    eng::App& app = eng::App::current();
    m_Subscriptions = {app.paused.subscribe({this, &AppDependencyManager::OnAppGamePause}),
        app.focused.subscribe({this, &AppDependencyManager::OnAppGameFocus}),
        app.quitWanted.subscribe({this, &AppDependencyManager::OnAppWantsToQuit}),
        app.memoryChanged.subscribe({this, &AppDependencyManager::OnMemoryUsageChanged})};
}

void AppDependencyManager::OnDependencyInitialize(Locatable& dependency)
{
    AddIfListening(m_GameState, dependency);
    AddIfListening(m_GameMemory, dependency);
}

void AppDependencyManager::OnDeInitialize()
{
    m_GameState.clear();
    m_GameMemory.clear();
}

void AppDependencyManager::OnAppGamePause(bool isPaused)
{
    Tell("OnAppGamePause", m_GameState,
        [isPaused](IGameState& listener) { listener.OnAppGamePause(isPaused); });
}

void AppDependencyManager::OnAppGameFocus(bool hasFocus)
{
    Tell("OnAppGameFocus", m_GameState,
        [hasFocus](IGameState& listener) { listener.OnAppGameFocus(hasFocus); });
}

void AppDependencyManager::OnAppWantsToQuit()
{
    if (IsStarted())
        Tell("OnAppWantsToQuit", m_GameState, [](IGameState& listener) { listener.OnAppWantsToQuit(); });
}

void AppDependencyManager::OnMemoryUsageChanged(int usage)
{
    if (IsStarted())
        Tell("OnMemoryUsageChanged", m_GameMemory, [usage](IGameMemory& listener) {
            listener.OnMemoryUsageChanged(static_cast<MemoryUsage>(usage));
        });
}

} // namespace Corvane
