#pragma once

#include "engine/assets/Asset.h"
#include "engine/objects/Component.h"
#include "engine/templates/SceneFile.h"
#include "framework/Context.h"
#include "framework/GameDependencyManager.h"

namespace Corvane {

/// The root of the game: owns the services, starts them step by step up to the first scenery, and drives them
/// until the program ends. It lives through all scenes; a second one is refused.
class Game final : public eng::Component {
    DESCRIBED(Game, eng::Component)

public:
    IContext& GetContext() { return m_GameContext; }
    bool IsStarted() const { return m_Started; } // all services are active

private:
    void created() override;
    void update() override;
    void lateUpdate() override;
    void destroyed() override;

    // --- the steps of the start, in their order
    enum class Needed { No, Yes };
    struct Step {
        const char* Name;
        eng::Task<> (Game::*Take)();
        Needed IsNeeded;
    };
    eng::Task<> StartFlow();
    bool GoOnAfter(const std::exception_ptr& failure, const Step& step);
    eng::Task<> PrepareCloud();
    eng::Task<> InitializeServices();
    eng::Task<> OpenFirstScene();
    eng::Task<> LoadContent();
    eng::Task<> SignIn();
    eng::Task<> LoadPlayer();
    eng::Task<> StartServices();
    eng::Task<> ShowFirstScenery();

    void ReadFirstScenery();
    void OnGameplayRunning(bool gameplayRunning);
    void ShutDown();
    template <class T> T& Service() const { return *m_DependencyManager->Require<T>(); }

    static inline eng::Handle<Game> s_Instance;
    Context m_GameContext;
    std::unique_ptr<GameDependencyManager> m_DependencyManager;
    bool m_Started = false;
    /// Of the first scenery: both are read while the services start.
    eng::Asset<eng::SceneFile> m_FirstScene;
    eng::Asset<eng::Object> m_FirstScreen;
};

} // namespace Corvane
