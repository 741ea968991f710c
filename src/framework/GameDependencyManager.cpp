#include "framework/GameDependencyManager.h"

#include "engine/base/Log.h"
#include "engine/objects/Scene.h"

namespace Corvane {

void GameDependencyManager::OnDependencyInitialize(Locatable& dependency)
{
    const auto sort = [&dependency](auto& list) {
        using Listener = std::remove_pointer_t<typename std::remove_reference_t<decltype(list)>::value_type>;
        if (auto* listener = dynamic_cast<Listener*>(&dependency))
            list.push_back(listener);
    };
    sort(m_SceneState);
    sort(m_GameState);
    sort(m_GameMemory);
    sort(m_GameplayState);
    sort(m_UserState);
    if (auto* listener = dynamic_cast<IGameplayState*>(&dependency))
        Guard("ChangeGameplayState", dependency, [listener] { listener->ChangeGameplayState(false); });
}

void GameDependencyManager::RequireReady(std::string_view notice) const
{
    if (IsInitialized() && IsStarted())
        return;
    throw eng::Error(eng::ErrorKind::InvalidState,
        std::string(notice) + " called too early. Init and start services first! Current scene "
            + eng::Scenes::current().active().name());
}

template <class Listener, class Call>
void GameDependencyManager::Tell(
    std::string_view notice, const std::vector<Listener*>& listeners, Call&& call) const
{
    for (size_t i = 0; i < listeners.size(); ++i)
        Guard(notice, *listeners[i], [&] { call(*listeners[i]); });
}

void GameDependencyManager::SceneStarted(IScene& scene)
{
    RequireReady("SceneStarted");
    Tell("SceneStarted", m_SceneState, [&](ISceneState& listener) { listener.SceneStarted(scene); });
}

void GameDependencyManager::SceneFinished(IScene& scene)
{
    RequireReady("SceneFinished");
    Tell("SceneFinished", m_SceneState, [&](ISceneState& listener) { listener.SceneFinished(scene); });
}

void GameDependencyManager::SceneActivated(IScene& scene, const DependencyLocator& dataDelivery)
{
    RequireReady("SceneActivated");
    Tell("SceneActivated", m_SceneState,
        [&](ISceneState& listener) { listener.SceneActivated(scene, dataDelivery); });
}

void GameDependencyManager::SceneDeActivated(IScene& scene)
{
    RequireReady("SceneDeActivated");
    Tell("SceneDeActivated", m_SceneState, [&](ISceneState& listener) { listener.SceneDeActivated(scene); });
}

void GameDependencyManager::GameStarted()
{
    RequireReady("GameStarted");
    Tell("GameStarted", m_GameState, [](IGameState& listener) { listener.GameStarted(); });
}

void GameDependencyManager::OnGameplayRunning(bool gameplayRunning)
{
    RequireReady("OnGameplayRunning");
    if (std::exchange(m_GameplayStateRunning, gameplayRunning) == gameplayRunning)
        return;
    Tell("ChangeGameplayState", m_GameplayState,
        [gameplayRunning](IGameplayState& listener) { listener.ChangeGameplayState(gameplayRunning); });
}

void GameDependencyManager::OnAppGamePause(bool isPaused)
{
    Tell("OnAppGamePause", m_GameState,
        [isPaused](IGameState& listener) { listener.OnAppGamePause(isPaused); });
}

void GameDependencyManager::OnAppGameFocus(bool hasFocus)
{
    Tell("OnAppGameFocus", m_GameState,
        [hasFocus](IGameState& listener) { listener.OnAppGameFocus(hasFocus); });
}

void GameDependencyManager::OnAppWantsToQuit()
{
    Tell("OnAppWantsToQuit", m_GameState, [](IGameState& listener) { listener.OnAppWantsToQuit(); });
}

void GameDependencyManager::OnMemoryUsageChanged(MemoryUsage usage)
{
    if (!IsInitialized()) {
        eng::logWarning(
            "OnMemoryUsageChanged " + eng::nameOf(usage) + " called too early. Init services first!");
        return;
    }
    Tell("OnMemoryUsageChanged", m_GameMemory,
        [usage](IGameMemory& listener) { listener.OnMemoryUsageChanged(usage); });
}

void GameDependencyManager::OnUserSignedIn(const UserStateData& data)
{
    if (!IsInitialized()) {
        eng::logWarning("OnUserSignedIn called too early. Init services first!");
        return;
    }
    Tell("OnUserSigned", m_UserState, [&data](IUserState& listener) { listener.OnUserSigned(data); });
}

} // namespace Corvane
