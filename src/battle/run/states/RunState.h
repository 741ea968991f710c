#pragma once

#include "engine/objects/Callback.h"
#include "engine/tasks/Cancel.h"
#include "framework/BaseState.h"
#include "framework/UsesContext.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

class GameplayService;
struct MatchData;

/// A phase of a run. What takes time in it runs as a task; a task that fails ends the run.
class RunState : public BaseState, public UsesContext {
public:
    eng::Task<> OnInitialize(IContext& context) override;
    void Start(const DependencyLocator& dataDelivery) override;
    void Update(float time) override;

protected:
    void Run(eng::Task<> work);
    eng::Task<> LoadEnemies(); // all who will come in the present stage
    /// The player can't touch anything until it is there. Ends when it's closed, or can't be shown.
    eng::Task<> ShowScreen(ScenerySettingId scenery, SceneryData data = {});
    void FightOn(eng::Subscription pause);
    void ToFullSpeed(eng::Subscription pause = {}); // the player's; within a moment
    eng::CancelToken Life() const { return eng::life(lifeMark()); } // every wait ends with the run
    GameplayService& Gameplay() const { return *m_GameplayService; }
    MatchData& Match() const { return *m_MatchData; }

    bool m_UpdateGameplay = false; // the battle moves on while the task runs

private:
    static eng::Task<> Guard(eng::Task<> work, eng::CancelToken life, GameplayService* gameplay);

    GameplayService* m_GameplayService = nullptr;
    MatchData* m_MatchData = nullptr;
};

// The phases by which others find those of the present kind of run.
class BaseRollState : public RunState { };
class BasePauseState : public RunState { };

} // namespace Corvane
