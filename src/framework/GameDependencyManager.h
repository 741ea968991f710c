#pragma once

#include "framework/DependencyManager.h"
#include "framework/IGameState.h"

namespace Corvane {

/// The manager of the services that live as long as the game. It also tells them what happens to the game,
/// its scenes and its runs; one that fails to listen doesn't keep the others from hearing.
class GameDependencyManager final : public DependencyManager {
public:
    using DependencyManager::DependencyManager;

    // Scenes are announced only once all services have started: earlier calls throw.
    void SceneStarted(IScene& scene);
    void SceneFinished(IScene& scene);
    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery);
    void SceneDeActivated(IScene& scene);
    void GameStarted();
    void OnGameplayRunning(bool gameplayRunning); // tells changes only

    void OnAppGamePause(bool isPaused);
    void OnAppGameFocus(bool hasFocus);
    void OnAppWantsToQuit();
    void OnMemoryUsageChanged(MemoryUsage usage);
    void OnUserSignedIn(const UserStateData& data);

private:
    void OnDependencyInitialize(Locatable& dependency) override;
    void RequireReady(std::string_view notice) const;
    template <class Listener, class Call>
    void Tell(std::string_view notice, const std::vector<Listener*>& listeners, Call&& call) const;

    std::vector<ISceneState*> m_SceneState;
    std::vector<IGameState*> m_GameState;
    std::vector<IGameMemory*> m_GameMemory;
    std::vector<IGameplayState*> m_GameplayState;
    std::vector<IUserState*> m_UserState;
    bool m_GameplayStateRunning = false;
};

} // namespace Corvane
