/*
 * Collects the services that listen for scenes and gameplay while the base class initializes them,
 * and passes the game's news on to them. Most announcements first go through RequireReady, which
 * throws until Initialize and Start are done, and then through Tell with the list concerned.
 */
#include "framework/GameDependencyManager.h"

#include "engine/objects/Scene.h"

namespace Corvane {

void GameDependencyManager::OnDependencyInitialize(Locatable& dependency)
{
    AppDependencyManager::OnDependencyInitialize(dependency);
    AddIfListening(m_SceneState, dependency);
    AddIfListening(m_GameplayState, dependency);
    // Gives a new listener a defined beginning that matches the first value of
    // m_GameplayStateRunning. OnGameplayRunning wouldn't do so, since it keeps quiet about a false
    // that follows a false.
    if (auto* listener = dynamic_cast<IGameplayState*>(&dependency))
        Guard("ChangeGameplayState", dependency, [listener] { listener->ChangeGameplayState(false); });
}

void GameDependencyManager::OnDeInitialize()
{
    AppDependencyManager::OnDeInitialize();
    m_SceneState.clear();
    m_GameplayState.clear();
}

void GameDependencyManager::RequireReady(std::string_view notice) const
{
    if (IsInitialized() && IsStarted())
        return;
    throw eng::Error(eng::ErrorKind::InvalidState,
        std::string(notice) + " called too early. Init and start services first! Current scene "
            + eng::Scenes::current().active().name());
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

void GameDependencyManager::GameStartFailed()
{
    // No RequireReady here: the start may fail before the services are ready, and this news must
    // still get out.
    Tell("GameStartFailed", m_GameState, [](IGameState& listener) { listener.GameStartFailed(); });
}

void GameDependencyManager::OnGameplayRunning(bool gameplayRunning)
{
    RequireReady("OnGameplayRunning");
    // Stores the new state and compares the old one with it: true after false is told, a second
    // true is not. The readiness check stands before it, so a refused call leaves the remembered
    // state alone.
    if (std::exchange(m_GameplayStateRunning, gameplayRunning) == gameplayRunning)
        return;
    Tell("ChangeGameplayState", m_GameplayState,
        [gameplayRunning](IGameplayState& listener) { listener.ChangeGameplayState(gameplayRunning); });
}

} // namespace Corvane
