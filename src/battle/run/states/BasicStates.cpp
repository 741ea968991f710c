#include "abilities/buffs/BuffSetting.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "battle/field/ArenaSpawner.h"
#include "battle/field/FieldDescription.h"
#include "battle/run/GameService.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunCards.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/PlayerWasAway.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "battle/run/states/EndState.h"
#include "battle/run/states/GameLoopState.h"
#include "battle/run/states/LoseState.h"
#include "cards/BaseUnitSetting.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "castle/IWallService.h"
#include "core/ICrashService.h"
#include "device/IPerformanceService.h"
#include "engine/tasks/Join.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/GameMessageChannels.h"
#include "quests/IUserLevelData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

namespace {

/// Sets up the field, the wall, everybody who will come, and the player's weapon.
class PrepareBasicGameplayState final : public RunState {
    void Enter(const DependencyLocator&) override { Run(Prepare()); }

    eng::Task<> Prepare()
    {
        co_await SetUpBattle();
        m_StateController->NextState();
    }

    eng::Task<> SetUpBattle()
    {
        const eng::Subscription input = Service<IInputBlockingService>().Block();
        Service<GameService>().StartGameplay(
            Match().WasAlreadyFinished, Match().IsReplay() ? FirstSpeed::Usual : FirstSpeed::Slowest);
        const eng::Subscription pause = Service<GameService>().PauseGame();
        Gameplay().SetStageAttributes(Match().Host->GetEnemyAttributes(Match()));
        co_await eng::attach(Service<ArenaSpawner>().LoadStage(Match().StageId), Life());
        Service<FieldDescription>().Initialize(Match().GameplayBehaviourId->FieldType);
        Service<UnitSpawnService>().PrepareGameplay(Match().StageId->TrapsArea);
        const WallSetup wall = Service<IWallService>().GetWallSetup();
        Service<WallDefendedBase>().Initialize(wall, Context());
        Service<AgentService>().PrepareGameplay();

        std::vector<eng::Task<>> loads;
        loads.push_back(LoadEnemies());
        for (const auto& attack : {wall.WaveHeal, Settings<GameplayCommonSetting>().CastleReviveAttack}) {
            loads.push_back(Service<ParticleManager>().AllocateAttack(attack));
            loads.push_back(Service<ProjectileManager>().AllocateProjectile(attack));
        }
        if (wall.DealBackBuff && wall.DealBackBuff->BuffId.IsValid(Report::Silent))
            loads.push_back(Service<ParticleManager>().Allocate({wall.DealBackBuff->BuffId->EffectId}));
        loads.push_back(Service<WallDefendedBase>().TakeArms(GetArms()));
        if (auto* flyOvers = Context().Services().Get<IFlyOverManager>())
            loads.push_back(flyOvers->AllocateCache());
        co_await eng::attach(eng::all(std::move(loads)), Life());
        co_await eng::attach(SpawnWeapon(), Life());
        co_await eng::attach(LayTraps(), Life());
        Match().Host->BattleStarts(Match());
        co_await eng::attach(Service<IPerformanceService>().CleanUpMemory(PerformanceDetails::High), Life());
        Gameplay().StartGameplay();
    }

    /// The skin's own weapons, and the attack of the character who commands.
    WallArmsSetup GetArms() const
    {
        const auto& walls = Service<IWallService>();
        const WallSkinSetting& skin = *walls.GetEquipped();
        WallArmsSetup arms{skin.m_WallWeapon, walls.GetActiveWallSkillsForCurrentWall(walls.GetWallLevel()),
            skin.m_ElementSettingId, LeveledUpgrades(skin.AttrUpgrades, walls.GetWallLevel())};
        if (const auto* characters = Context().Services().Get<ICharacterService>())
            if (const CharacterSettingId character = characters->GetEquippedCharacter(); character.IsValid())
                arms.Feature = character->m_AF;
        arms.PlayerLevel = Context().UserData().Require<IUserLevelData>()->GetLevel();
        return arms;
    }

    /// Those that the skin has from the start: the player needs no card for them.
    eng::Task<> LayTraps()
    {
        const WallSkinSetting& skin = *Service<IWallService>().GetEquipped();
        if (!skin.m_SpawnTrapId.IsValid())
            co_return;
        const double count = Service<WallDefendedBase>().AttackActionAgent().GetAgentAttributePower(
            skin.m_SpawnTrapCountAttrId);
        for (int left = eng::nearestInt(count); left > 0; --left)
            co_await Service<UnitSpawnService>().SpawnUnit(skin.m_SpawnTrapId);
        if (auto* flyOvers = Context().Services().Get<IFlyOverManager>(); flyOvers && count > 0)
            eng::detach(HintLater(flyOvers,
                eng::format(eng::translate("WALL_LAID_TRAPS"), skin.m_WallName.GetTranslation(),
                    eng::nearestInt(count), skin.m_SpawnTrapId->GetItemName()),
                eng::life(Service<UnitSpawnService>())));
    }
    static eng::Task<> HintLater(IFlyOverManager* flyOvers, std::string text, eng::CancelToken battle)
    {
        constexpr double UntilTheStagesNameHasGone = 2.6;
        co_await eng::delay(UntilTheStagesNameHasGone, eng::Clock::Game, battle);
        flyOvers->Hint(std::move(text));
    }

    eng::Task<> SpawnWeapon()
    {
        if (auto* cards = Context().Services().Get<IRunCards>()) {
            cards->StartRollSession(Match());
            if (Match().MainUnitUid < 0)
                co_return; // the first choice of cards brings it
            if (co_await cards->SpawnWeaponViaCard(Match().MainUnitUid))
                co_return;
        }
        co_await Service<UnitSpawnService>().SpawnMainUnit(Match().MainUnitUid);
    }
};

class StartGameplayState final : public RunState {
    void Enter(const DependencyLocator&) override
    {
        Service<EnemySpawnService>().StartGameplay();
        Messages::Publish(GameMessageChannels::GAMEPLAY_START);
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, true);
    }
    void Update(float) override { m_StateController->NextState(); }
};

class WinState final : public BaseWinState {
    eng::Task<> End(Show show) override { return Match().Host->GoOn(Match()) ? GoOn() : EndRun(true, show); }

    /// The next stage comes to the same wall.
    eng::Task<> GoOn()
    {
        const eng::Subscription input = Service<IInputBlockingService>().Block();
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false); // what the player has won is saved
        if (auto& wall = Service<WallDefendedBase>(); wall.IsDestroyed())
            wall.Revive(); // it fell with the last enemy, and the next stage would be lost at once
        Service<ProjectileManager>().Clear(ProjectileManager::ClearCache::No); // the wall can't fall any more
        Gameplay().CelebrateStage();
        m_UpdateGameplay = true;
        co_await eng::attach(Service<GameService>().SetSpeedInPausedGame(1, 1, eng::Ease::OutCubic), Life());
        co_await eng::attach(Service<ArenaSpawner>().GoDark(Match().StageId), Life());
        m_UpdateGameplay = false;
        const eng::Subscription pause = Service<GameService>().PauseGame();
        Gameplay().ClearStage();
        Gameplay().SetStageAttributes(Match().Host->GetEnemyAttributes(Match()));
        co_await LoadEnemies(); // while it's dark: what the HUD tells changes with the arena
        co_await eng::attach(Service<ArenaSpawner>().LoadStage(Match().StageId), Life());
        m_StateController->SwitchState<StartGameplayState>();
    }
};

/// Lets the player choose a card. A choice that fails is left out: the battle never stays paused.
class BasicBonusRollState final : public BaseRollState {
    void Enter(const DependencyLocator&) override { Run(Roll()); }

    eng::Task<> Roll()
    {
        const eng::CancelToken life = Life();
        eng::Subscription pause = Service<GameService>().PauseGame();
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false);
        try {
            co_await eng::attach(Service<IRunCards>().RollBonuses(), life);
        } catch (...) {
            if (life.isCancelled())
                throw;
            Service<ICrashService>().LogException(std::current_exception(), "A choice of cards is left out");
        }
        FightOn(std::move(pause));
    }
};

/// Shows a screen over the battle, which stands until it is closed.
class OpenSceneryPauseState final : public BasePauseState {
    void Enter(const DependencyLocator& dataDelivery) override
    {
        m_Pause = Service<GameService>().PauseGame();
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, false); // screens may save
        Run(OpenScenery(*dataDelivery.Require<SceneryRequest>()));
    }
    void Exit() override
    {
        ++m_Visit;
        m_Pause.end();
    }
    void Update(float) override
    {
        if (!Gameplay().ConsumeWantToLeaveGameplay())
            return;
        EndStateSetup leave;
        leave.InstantShow = true;
        m_StateController->SwitchState<BaseLoseState>({&leave});
    }

    static bool IsForReturn(const SceneryRequest& request)
    {
        return std::ranges::any_of(request.Data.Records(),
            [](const auto& record) { return dynamic_cast<const PlayerWasAway*>(record.get()) != nullptr; });
    }
    eng::Task<> OpenScenery(SceneryRequest request)
    {
        const int visit = m_Visit;
        auto next = std::make_unique<SceneryRequest>(std::move(request));
        while (next) {
            bool wasAway = IsForReturn(*next);
            co_await ShowScreen(next->SceneryId, std::move(next->Data));
            next
                = Gameplay().ConsumeWantToShowScenery(); // asked for under that screen: it has just been seen
            wasAway |= next && IsForReturn(*next);
            next.reset();
            const ScenerySettingId& countdown = Settings<GameScenerySettingCollection>().CountdownScreen;
            if (wasAway && visit == m_Visit && !countdown.IsEmpty()) {
                co_await ShowScreen(countdown);
                next = Gameplay().ConsumeWantToShowScenery(); // the player went away again
            }
            if (visit != m_Visit)
                co_return;
        }
        Messages::Publish(GameMessageChannels::GAMEPLAY_RUNNING, true);
        m_StateController->SwitchState<GameLoopStateBase>();
    }

    eng::Subscription m_Pause;
    int m_Visit = 0;
};

template <class... States> std::vector<std::unique_ptr<BaseState>> Make()
{
    std::vector<std::unique_ptr<BaseState>> states;
    (states.push_back(std::make_unique<States>()), ...);
    return states;
}

} // namespace

std::vector<std::unique_ptr<BaseState>> BasicGameplayBehaviourSetting::GetMatchStates() const
{
    return Make<PrepareBasicGameplayState, StartGameplayState, GameLoopState, WinState, LoseState,
        BasicBonusRollState, OpenSceneryPauseState>();
}

const ScenerySettingId& GameplayBehaviourSetting::GetLoseScreen(IContext& context) const
{
    const bool useOther = OverrideLoseScreenCondition && IsTrue(OverrideLoseScreenCondition.get(), context);
    return useOther ? OverrideLoseSceneryId : LoseSceneryId;
}

} // namespace Corvane
