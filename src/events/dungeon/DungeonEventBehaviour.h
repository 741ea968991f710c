#pragma once

#include "battle/run/IRunHost.h"
#include "events/dungeon/DungeonEventSetting.h"
#include "events/dungeon/DungeonEventUserData.h"
#include "events/eventery/BaseEventeryEventBehaviour.h"

namespace Corvane {

struct MatchRequest;

/// A dungeon that is open. A run leads down some floors, with the same wall, units and cards; each one that
/// is won stays won, and all are paid together when the run is over. A game that is closed in the middle of
/// it pays at its next start.
class DungeonEventBehaviour final : public EventBehaviour<DungeonEventSetting, DungeonEventUserData>,
                                    public IRunHost {
public:
    // --- the way up; floors as players count them, from 1
    int GetFloorNumber() const { return Data().GetFloorIndex() + 1; } // the next to play, or the present one
    int GetBestFloorNumber() const { return Data().GetHighestWinFloorIndex() + 1; } // 0: none was won
    int GetFirstFloorNumber() const; // of the run, or of the next one
    bool HasBoss(int floorNumber) const; // if the run goes so far
    void GoToFloor(int number); // for developers
    /// For the screen that shows it: whether the player has come further since it was last asked.
    bool TakeNewFloor() { return std::exchange(m_ShownFloor, GetFloorNumber()) < GetFloorNumber(); }

    // --- tickets
    int GetTicketCount() const;
    int GetTicketsADay() const;
    eng::DateTime GetResetTimeLocal() const; // when they are full again, for timers
    bool CanPlayCondition() const { return IsTrue(Setting().PlayCondition.get(), Context()); }
    bool CanPlay() const; // pay for a run

    /// What a run had won that the game's end broke off. It is told once.
    bool HasLateReward() const { return !m_LateReward.Rewards.empty(); }
    RewardInfo TakeLateReward() { return std::exchange(m_LateReward, {}); }

    std::string GetFact() const override;
    EventNews GetNews() const override; // once a day: none after the first run

    MatchRequest GetRequest(); // of the next run

    // --- IRunHost
    void Prepare(MatchData& match) override;
    BasicAttributeProviderSetting GetEnemyAttributes(const MatchData& match) const override;
    RollSession GetCards(const MatchData& match) const override;
    std::vector<ExtraSpawn> GetExtraEnemies(const MatchData& match) const override;
    void BattleStarts(const MatchData& match) override;
    bool GoOn(MatchData& match) override;
    SceneryData Finish(const MatchData& match) override;
    std::string GetTitle(const MatchData& match) const override;
    std::string GetPlace(const MatchData& match) const override;
    RewardPreview GetLoot(const MatchData& match, float completion) const override;
    std::string GetPriceOfLeaving(const MatchData& match) const override;
    ItemList GetDoubled(const RewardInfo& reward) const override;
    RewardInfo ClaimDoubled(const MatchData& match, const RewardInfo& reward) override;

private:
    void OnStart(Run run) override;
    bool OnUpdate() override { return RefillTickets(); }
    void OnEnded() override { SettleRun(); }
    bool KeepDataAfterEnd() const override { return true; }
    eng::Task<> OnPlayClick() override;

    void UpdatePower();
    bool RefillTickets(); // whether there are more now
    void SettleRun();
    void TellVictory(int floorNumber) const;
    void OnEnemyKilled(const EnemySettingId& enemy, int, bool);
    ItemList Roll(const RollTableSettingId& table, int times) const;
    RewardInfo ClaimRewards(bool win, float completion); // of the run, which is over with it

    int m_Floor = 0; // that is played, from 0: at the end of a run the saved one is the next already
    int m_ShownFloor = INT_MAX; // none yet
    RewardInfo m_LateReward; // mostly empty
};

} // namespace Corvane
