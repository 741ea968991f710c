#include "battle/BattleMessages.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/ICastleService.h"
#include "cloud/account/FirstPlayer.h"
#include "core/Lifecycle.h"
#include "engine/base/Caught.h"
#include "engine/tasks/Time.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "quests/IUserLevelData.h"
#include "quests/UserLevelService.h"

#include <deque>

namespace Corvane {
namespace {

constexpr size_t MostWaiting = 64;
constexpr double RetryDelay = 30; // real seconds after something that wasn't kept
constexpr float Patience = 60; // seconds, with an answer that doesn't come

/// Tells the platform how players fight and grow: one thing after the other, and again until it's kept. Only
/// the player who was signed in first is told of.
class GamePlayStatsService final : public IStarteableWithContext, public ISlowUpdate, public UsesContext {
public:
    void OnStart(IContext&) override
    {
        m_Level = UserData<IUserLevelData>().GetLevel();
        Messages::Subscribe(BattleMessages::BATTLE_STARTED, {this, &GamePlayStatsService::OnBattleStarted});
        Messages::Subscribe(
            BattleMessages::GameplayBattleCompleted, {this, &GamePlayStatsService::OnBattleCompleted});
        Messages::Subscribe(PLAYER_LEVEL_CHANGED, {this, &GamePlayStatsService::OnLevelChanged});
    }

    void OnSlowUpdate(float time) override
    {
        if (m_Running.pending())
            return CountSilence(time);
        m_SilentSeconds = 0;
        if (eng::sinceStart() < m_NextTry || !m_Player.IsSignedIn(Service<IPlatformGameServices>()))
            return;
        const PlatformStats progress{"progress",
            {{"stage", Service<ICastleService>().GetMainCastleProgressionLevel()},
                {"level", UserData<IUserLevelData>().GetLevel()}}};
        if (!m_Waiting.empty())
            m_Running = Report(m_Waiting.front());
        else if (progress != m_Progress)
            m_Running = Report(progress);
    }

private:
    void OnBattleStarted(StageDifficulty)
    {
        m_Power = Service<IGameAttributeProviderService>().GetPlayerCharacterPower();
        m_LevelInBattle = UserData<IUserLevelData>().GetLevel();
    }
    void OnBattleCompleted(const MatchData& match, bool won, const BattleCombatTotals& totals)
    {
        Add({"combat",
            {{"enemies", totals.EnemiesDefeated}, {"won", won}, {"damage", totals.DamageDealt},
                {"dice", match.DicesUsed}}});
        if (!match.EventId.IsEmpty() || match.StageDifficulty != StageDifficulty::Common)
            return;
        const bool isUnhurt
            = won && match.RevivesUsed == 0 && match.MaxHealth > 0 && match.Health >= match.MaxHealth;
        Add({"battle",
            {{"enemies", totals.EnemiesDefeated}, {"waves", won ? match.WaveCount : 0}, {"won", won},
                {"unhurt", isUnhurt}, {"power", m_Power}, {"level", m_LevelInBattle}}});
    }
    void OnLevelChanged(int level)
    {
        if (level <= m_Level)
            return;
        Add({"level_up", {{"from", m_Level}, {"to", level}}});
        m_Level = level;
    }
    void Add(PlatformStats stats)
    {
        if (m_Waiting.size() < MostWaiting)
            m_Waiting.push_back(std::move(stats));
        else if (!std::exchange(m_HasLeftOut, true))
            eng::logWarning("the platform isn't told of all battles: nobody has been signed in for long");
    }

    /// What nobody has answered for may have arrived. It isn't sent again: it would count twice.
    void CountSilence(float time)
    {
        const float before = std::exchange(m_SilentSeconds, m_SilentSeconds + time);
        if (before < Patience && m_SilentSeconds >= Patience)
            eng::logWarning("the platform doesn't say whether it has kept what it was told");
    }
    eng::Task<> Report(PlatformStats stats)
    {
        bool isKept = false;
        try {
            isKept = co_await Service<IPlatformGameServices>().ReportStats(stats);
        } catch (...) {
            eng::logWarning("Platform stats " + stats.Name + ": " + eng::describe(eng::caughtFailure()));
        }
        if (!isKept)
            m_NextTry = eng::sinceStart() + RetryDelay;
        else if (!m_Waiting.empty() && m_Waiting.front() == stats)
            m_Waiting.pop_front();
        else
            m_Progress = std::move(stats);
    }

    std::deque<PlatformStats> m_Waiting;
    bool m_HasLeftOut = false; // something that had no room there
    PlatformStats m_Progress; // the last that was kept
    FirstPlayer m_Player;
    eng::Task<> m_Running;
    double m_NextTry = 0; // real time
    float m_SilentSeconds = 0; // since what runs was sent
    int64_t m_Power = 0; // when the battle began, as the level
    int m_LevelInBattle = 1;
    int m_Level = 1; // the highest so far
};

const RegisterService<GamePlayStatsService> Registered;

} // namespace
} // namespace Corvane
