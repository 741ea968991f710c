/*
 * Runs tutorial steps as coroutines that first wait for their overlay and then start what the step
 * leads to. The step for kills differs: it hands ShowOverlay a condition and has nothing to do
 * afterwards. The others take their service from the scene only once the overlay is done.
 */
#include "battle/BattleMessages.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CampaignNews.h"
#include "quests/RateUsService.h"
#include "tutorial/steps/TutorialStepSetting.h"

// Steps that lead into battles and through them.
namespace Corvane {

/// Shows its overlay until enough enemies are dead, or the player has aimed long enough.
class WaitForEnemyKillsStep final : public TutorialStepSetting {
    DESCRIBED(WaitForEnemyKillsStep, TutorialStepSetting)
    FIELD(int, m_RequiredKillCount) = 1;
    FIELD(bool, m_OnlyAimed) = false; // counts only those that the player aimed at
    FIELD(float, m_AimSeconds) = 0; // of the game; 0: only enemies count

    // Counts from its construction on, so enemies that died before the step don't matter.
    class Counter {
    public:
        explicit Counter(bool onlyAimed)
            : m_OnlyAimed(onlyAimed)
        {
            Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &Counter::OnEnemyKilled});
        }
        const eng::LifeMark& lifeMark() const { return m_Life; }
        int Count() const { return m_Count; }

    private:
        // Adds the condition as 0 or 1: with m_OnlyAimed set, a kill that wasn't aimed adds 0;
        // without it, each kill adds 1.
        void OnEnemyKilled(const EnemySettingId&, int, bool aimed) { m_Count += aimed || !m_OnlyAimed; }
        bool m_OnlyAimed;
        int m_Count = 0;
        eng::LifeMark m_Life;
    };

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        // Both locals live in the coroutine's frame, which lasts through the wait, so the
        // condition may hold references to them.
        const Counter kills(m_OnlyAimed);
        float aimed = 0;
        co_await ShowOverlay(scenes, is, {}, [&] {
            // Each call adds a whole frame's time, so the sum is right only if the condition is
            // asked once a frame. Breaks don't reset it: 2 seconds of aiming and later 1 more make
            // 3.
            if (m_AimSeconds > 0 && IsAiming(scenes))
                aimed += eng::frameTime();
            // Without the test for more than 0, an m_AimSeconds of 0 would end the step at once,
            // since 0 >= 0.
            return kills.Count() >= m_RequiredKillCount || (m_AimSeconds > 0 && aimed >= m_AimSeconds);
        });
    }

    static bool IsAiming(const IContextProvider& scenes)
    {
        return std::ranges::any_of(
            InScene<AgentService>(scenes).SpawnedUnits(), [](const eng::Handle<UnitBase>& unit) {
                // A unit without this interface gives null and doesn't count as aiming.
                const auto* weapon = eng::as<IAttackUnit>(unit.get());
                return weapon && weapon->IsManualTargeting();
            });
    }
};

/// Goes on while the battle is prepared.
class StartStageStep final : public TutorialStepSetting {
    DESCRIBED(StartStageStep, TutorialStepSetting)
    FIELD(StageSettingId, m_StageSettingId);

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        // Detached, so the step ends without waiting for the start, and a failure there doesn't
        // reach whoever awaits the step.
        eng::detach(InScene<MatchMakingService>(scenes).StartGameplay(m_StageSettingId));
    }
};

class RateUsStep final : public TutorialStepSetting {
    DESCRIBED(RateUsStep, TutorialStepSetting)

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        // Awaited, so the step lasts until this has ended, and a failure in it fails the step.
        co_await InScene<RateUsService>(scenes).ShowRateUs();
    }
};

class ScrollToNextStageStep final : public TutorialStepSetting {
    DESCRIBED(ScrollToNextStageStep, TutorialStepSetting)

    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        co_await ShowOverlay(scenes, is);
        // The step isn't over until ShowStage is, so what awaits this step can't overtake it.
        co_await InScene<CampaignNews>(scenes).ShowStage();
    }
};

} // namespace Corvane
