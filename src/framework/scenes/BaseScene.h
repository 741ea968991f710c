#pragma once

#include "engine/objects/Component.h"
#include "framework/AppDependencyManager.h"
#include "framework/Context.h"
#include "framework/scenes/IScene.h"

namespace Corvane {

/// Stands in each scene once, and owns and drives the services that live as long as the scene. These find the
/// game's services too. The scene service takes it through its life.
class BaseScene : public eng::Component, public IScene {
    DESCRIBED(BaseScene, eng::Component)

public:
    const SceneSettingId& GetSceneId() const override { return m_SceneSettingId; }
    IContext& GetContext() override { return m_SceneContext; }
    ScreenHolder* GetScreenHolder() const override { return nullptr; }

    /// Throws when the scene can't be used at all; one service that fails is only reported.
    virtual eng::Task<> Initialize(SceneSettingId sceneId, IContext& gameContext);
    eng::Task<> StartScene();
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery);
    void Activate();
    void DeActivate(); // nothing unless it is active
    void FinishScene();
    void DeInitialize();

protected:
    /// Its services in their order; the game's and the scene's contributions follow.
    virtual void RegisterServices(ServiceFactory& services) = 0;

    void update() override;
    void lateUpdate() override;

private:
    void AddInstallers(ServiceFactory& services) const;

    SceneSettingId m_SceneSettingId;
    Context m_SceneContext;
    std::unique_ptr<AppDependencyManager> m_SceneDependencyManager;
};

} // namespace Corvane
