#pragma once

#include "battle/run/states/RunState.h"
#include "engine/objects/Callback.h"

namespace Corvane {

class AgentService;
class EnemySpawnService;
class IRunCards;
class WallDefendedBase;

/// The battle itself: in each frame it is won, lost, left, interrupted or moved on.
class GameLoopStateBase : public RunState {
public:
    eng::Task<> OnInitialize(IContext& context) override;
    void Enter(const DependencyLocator& dataDelivery) override;
    void Exit() override;
    void Update(float time) override;

private:
    std::unique_ptr<struct SceneryRequest> WantedScenery();
    bool HasComeToRest();

    EnemySpawnService* m_EnemySpawnService = nullptr;
    AgentService* m_AgentService = nullptr;
    WallDefendedBase* m_WallDefendedBase = nullptr;
    IRunCards* m_Cards = nullptr; // may be none
    bool m_HasFought = false; // since it was entered
    bool m_ComesToRest = false; // for a choice of cards
    eng::Subscription m_BackBlock; // the back key doesn't close the battle: it asks first
};

class GameLoopState final : public GameLoopStateBase { };

} // namespace Corvane
