/*
 * Starts a headless game, loads the gameplay scene and lets a program fight one battle after
 * another in it. Each Begin takes a turn from MatchMakingService that End gives back, so the two
 * go in pairs. Context, Service and Gameplay lead into the scene that the constructor loads.
 */
#include "designer/OpenField.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/MatchMakingService.h"
#include "designer/AllRoots.h"
#include "designer/GameData.h"
#include "engine/data/Random.h"
#include "engine/ui/Canvas.h"
#include "framework/scenes/ISceneService.h"

namespace Corvane {

OpenField::OpenField(uint32_t seed, const HeadlessGame::Phone& phone)
    : Game(phone)
{
    eng::sharedRandom().seed(seed);
    Game.WaitForFirstScenery();
    auto& scenes = Game.Service<ISceneService>();
    const SceneRequest request{
        Named<SceneSettingId>("Scenes/GameplayScene"), {}, LoadingType::OnlyThisAndAdditiveAreLoaded};
    Game.WaitFor(scenes.LoadScene(request, ISceneService::Switch::Yes).Finished);
    // Only now is the current scene the battlefield. Service goes through this context, so the
    // next line depends on it.
    m_Context = Game.Service<IContextProvider>().GetCurrentSceneContext();
    m_Gameplay = &Service<GameplayService>();
}

void OpenField::Begin(const MatchRequest& request)
{
    auto& matches = Service<MatchMakingService>();
    m_Turn = matches.TakeTurn();
    if (!Game.WaitFor(m_Gameplay->PrepareGameplay(matches.MakeMatch(request))))
        throw eng::Error(eng::ErrorKind::InvalidState, request.Stage.ToString() + " can't be played");
    // Comes last, because it reaches only the canvases and assets that are there by now.
    SkipWhatNobodySees();
}

void OpenField::SkipWhatNobodySees()
{
    for (eng::Canvas* canvas : AllOf<eng::Canvas>())
        canvas->setEnabled(false);
    m_Assets = eng::Assets::current().loaded();
}

void OpenField::End()
{
    m_Gameplay->ExitGameplay();
    Game.WaitFor(m_Gameplay->WaitForFinish());
    // The turn is given back only once the battle has wound up.
    m_Turn.end();
}

void OpenField::HurtWall(double left)
{
    auto& wall = Service<WallDefendedBase>();
    // At 800 of 1000 health, a share of 0.5 costs 300. A wall that is already below the share
    // gives a negative loss, which the limit below turns into 0, so it is never healed.
    const double lost
        = static_cast<double>(wall.GetCurrentHealth()) - left * static_cast<double>(wall.GetMaxHealth());
    wall.AttackActionAgent().DirectResourceEffect(
        Context().Settings<GameplayCommonSetting>().HealthResourceGroupId, -std::max(lost, 0.));
}

} // namespace Corvane
