#pragma once

#include "framework/scenes/BaseScene.h"
#include "ui/screens/ScreenHolder.h"

#include <span>

namespace Corvane {

/// A scene of this game: screens, and a table of services.
class GameScene : public BaseScene {
    DESCRIBED(GameScene, BaseScene)
    FIELD(eng::Handle<ScreenHolder>, m_ScreenHolder);

public:
    ScreenHolder* GetScreenHolder() const override { return m_ScreenHolder.get(); }
    eng::Task<> Initialize(SceneSettingId sceneId, IContext& gameContext) override;

protected:
    /// In the order of their lives. A row is the class of a component in the scene, or a registered service.
    virtual std::span<const std::string_view> Services() const = 0;

private:
    void RegisterServices(ServiceFactory& services) final;
    Locatable* FindComponent(std::string_view className) const;
};

} // namespace Corvane
