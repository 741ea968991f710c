#include "designer/OpenField.h"

#include "battle/run/MatchMakingService.h"
#include "engine/data/Random.h"
#include "framework/scenes/ISceneService.h"

namespace Corvane {

OpenField::OpenField(uint32_t seed)
{
    eng::sharedRandom().seed(seed);
    Game.WaitForFirstScenery();
    auto& scenes = Game.Service<ISceneService>();
    SceneRequest request;
    request.SceneId.setText("Scenes/GameplayScene");
    request.Type = LoadingType::OnlyThisAndAdditiveAreLoaded;
    Game.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
    m_Context = scenes.GetSceneContext(request.SceneId);
    m_Gameplay = &Service<GameplayService>();
}

void OpenField::Begin(const MatchRequest& request)
{
    if (!Game.WaitFor(m_Gameplay->PrepareGameplay(Service<MatchMakingService>().MakeMatch(request))))
        throw eng::Error(eng::ErrorKind::InvalidState, request.Stage.ToString() + " can't be played");
}

void OpenField::End()
{
    m_Gameplay->ExitGameplay();
    Game.WaitFor(m_Gameplay->WaitForFinish());
}

} // namespace Corvane
