#pragma once

#include "framework/AppDependencyManager.h"

namespace Corvane {

/// The manager of the services that live as long as the game: it also tells them what happens to the game,
/// its scenes and its runs. It finds itself too, for the services that have such news.
class GameDependencyManager final : public AppDependencyManager, public virtual Locatable {
public:
    explicit GameDependencyManager(IContext& context)
        : AppDependencyManager(context)
    {
        Register(*this);
    }

    // Scenes are announced only once all services have started: earlier calls throw.
    void SceneStarted(IScene& scene);
    void SceneFinished(IScene& scene);
    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery);
    void SceneDeActivated(IScene& scene);
    void GameStarted();
    void GameStartFailed();
    void OnGameplayRunning(bool gameplayRunning); // tells changes only

private:
    void OnDependencyInitialize(Locatable& dependency) override;
    void OnDeInitialize() override;
    void RequireReady(std::string_view notice) const;

    std::vector<ISceneState*> m_SceneState;
    std::vector<IGameplayState*> m_GameplayState;
    bool m_GameplayStateRunning = false;
};

} // namespace Corvane
