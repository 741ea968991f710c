#pragma once

#include "castle/campaign/CastleService.h"
#include "designer/Career.h"
#include "designer/Traveller.h"
#include "inventory/IInventoryController.h"

#include <unordered_set>

namespace Corvane {

class ArenaEventBehaviour;
class DungeonEventBehaviour;
class EmpireEventBehaviour;

/// What may pile up.
inline constexpr const char* Goods[] = {"Currencies/Coins", "Currencies/Gems", "Currencies/Energy",
    "Currencies/Stardust", "Currencies/Metal Dust", "Units/Twin Cannon"};
inline constexpr size_t GoodsCount = std::size(Goods);

/// What a day brought of a stage until it was won.
struct StageTries {
    int Battles, Wins;
    int FirstTries, FirstWins; // before anybody knows what comes there; 0 or 1: another day holds it
    float Wall; // the share of its health that the first try left
};
inline constexpr size_t StagesCount = 30; // of the campaign; the table has no room for more
inline constexpr size_t DifficultiesCount = 2;

/// One day of one player; all but the battles as they stand in the evening.
struct Day {
    Corvane::Hand Hand;
    int Number; // from 1
    int Stages, HardStages, Level, Trophies;
    int64_t Power;
    double Damage; // a second, of the weapon in hand
    int64_t Has[GoodsCount]; // of each of the goods
    bool IsIdle[GoodsCount]; // it grew, and nothing was bought with it
    int Upgrades; // that were paid
    // Not in dungeons, whose floors never end. Waves don't wait for each other, so the last may find many
    // alive.
    int LateDefeats, NearDefeats; // in the last third of the waves, or of the enemies
    int Campaign, CampaignWins, Arena, ArenaWins, Dungeons, DungeonFloors, Empire, EmpireWins; // battles
    int Seconds; // of all battles, at the speed that players see
    StageTries Tries[DifficultiesCount][StagesCount];
};

/// Comes three times a day for a quarter of an hour of battles: the campaign, while he wins, and events. He
/// takes all rewards, follows the game's advice, and spends gems on chests and coins.
class Resident {
public:
    explicit Resident(Hand hand, uint32_t seed, const HeadlessGame::Phone& phone = OpenField::SlowPhone);
    ~Resident();

    Traveller& Player() { return m_Player; }
    void Favour(Means means) { m_Player.Favour(means); }
    Day Live(int number); // the day, from 1
    /// Until he has won so many stages of the campaign; answers the days that took. Throws for who never gets
    /// there.
    int LiveUntil(int stages);
    /// Those for stages that weren't won yet; of what `CareerBattle` holds, only what tells of means.
    const std::vector<CareerBattle>& Campaign() const { return m_Campaign; }

private:
    struct Target {
        StageSettingId Stage; // none: all is won
        StageDifficulty Difficulty;
    };

    CastleService& Castles() const { return m_Player.Service<CastleService>(); }
    const std::vector<StageSettingId>& Stages() const { return Castles().GetMainCastleId()->Stages; }
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus, int change);
    void Raid();
    void Shop();
    bool SavesForAdvice() const;
    int64_t Has(const ItemSettingsID& item) const;
    int Won(StageDifficulty difficulty) const;
    bool IsThere() const { return m_LastStage && Won(StageDifficulty::Common) >= *m_LastStage; }
    std::optional<bool> Fight(const MatchRequest& request);
    void Count(bool win, int Day::* battles, int Day::* wins);
    Target NextStage() const;
    void PlayCampaign();
    void CountTry(const Target& target, bool win);
    void PlayEvents();
    void PlayArena(ArenaEventBehaviour& arena);
    void PlayDungeon(DungeonEventBehaviour& dungeon);
    void PlayEmpire(EmpireEventBehaviour& place);

    Traveller m_Player;
    const eng::DateTime m_Start;
    std::optional<int> m_LastStage; // with which he stops; none: never
    std::unordered_set<ItemSettingsID> m_Spent; // today
    int m_SecondsLeft = 0; // of this visit
    std::vector<CareerBattle> m_Campaign;
    size_t m_StagesTried[DifficultiesCount] = {};
    Traveller::Battle m_Last{};
    Day m_Day{};
};

} // namespace Corvane
