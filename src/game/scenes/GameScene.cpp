#include "game/scenes/GameScene.h"

#include "engine/objects/Scene.h"
#include "framework/RegisterService.h"
#include "framework/scenes/SceneSetting.h"

namespace Corvane {

eng::Task<> GameScene::Initialize(SceneSettingId sceneId, IContext& gameContext)
{
    co_await BaseScene::Initialize(sceneId, gameContext);
    if (m_ScreenHolder)
        co_await m_ScreenHolder->CacheScreens(sceneId->m_PreloadScreensOnStart);
}

Locatable* GameScene::FindComponent(std::string_view className) const
{
    const eng::Type* type = eng::Type::find(className);
    if (!type || !type->isA(eng::typeOf<eng::Component>()))
        return nullptr;
    std::vector<eng::Component*> all;
    for (const eng::Object* root : object().scene()->roots())
        root->below(all, eng::Inactive::Include);
    for (eng::Component* component : all)
        if (eng::typeOf(*component).isA(*type))
            return dynamic_cast<Locatable*>(component);
    return nullptr;
}

void GameScene::RegisterServices(ServiceFactory& services)
{
    for (const std::string_view row : Services()) {
        if (Locatable* component = FindComponent(row))
            services.Add(*component);
        else
            AddServices({&row, 1}, services);
    }
}

} // namespace Corvane
