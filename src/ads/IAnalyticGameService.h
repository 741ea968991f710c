#pragma once

#include "castle/BattleOutfit.h"
#include "core/Locatable.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

ENUMERATION(UpgradeType, CASTLE, CASTLE_SKILL, WALL, WALL_SKILL, UNIT, EQUIPMENT, MINE)
ENUMERATION(SkinType, CASTLE, CHARACTER, WALL)

/// A battle of the campaign begins.
struct StageStartEvent {
    int StageNumber;
    std::string Mode, SpawnPreset;
    BattleOutfit Outfit;
    bool Cleared; // before, at the normal difficulty
};

struct StageEndEvent {
    int StageNumber;
    std::string Mode;
    bool Won;
    int Wave; // from 1
    int64_t HealthMax, HealthLeft; // of the wall
    int Dice;
    std::string HeroesJson, MainWeapon;
};

struct ArenaStartEvent {
    std::string Name; // of the kind of arena
    int ArenaRank; // the player's, in the leagues
    std::string SpawnPreset;
    BattleOutfit Outfit;
};

struct ArenaEndEvent {
    std::string Name;
    int ArenaRank;
    bool Won;
    int Wave; // from 1
    int Dice;
    std::string HeroesJson, MainWeapon;
};

struct DungeonStartEvent {
    std::string Name;
    int Floor; // from 1
    std::string SpawnPreset;
    BattleOutfit Outfit;
};

struct DungeonEndEvent {
    std::string Name;
    int Floor, Wave; // from 1
    int64_t Power, WantedPower; // the player's, and the floor's
    bool BossSpawned, Won;
    int Dice;
    std::string HeroesJson, MainWeapon;
};

struct EmpireStartEvent {
    std::string Name;
    int Number; // of the wins before
    std::string SpawnPreset;
    BattleOutfit Outfit;
};

struct EmpireEndEvent {
    std::string Name;
    int Number;
    bool Won;
    int Dice, Revives;
    std::string HeroesJson, MainWeapon;
};

/// The event of a minigame is over.
struct MinigameEndEvent {
    std::string Name;
    int TicketsSpent, TicketsLeft;
    int Progress, ProgressMax; // wins or points, and those of the last chest
    int ChestsReached;
};

/// Tells analytics what players do: one call for each event, with plain values.
class IAnalyticGameService : public virtual Locatable {
public:
    virtual void SetMaxStageReachedProperty(int stageNumber) = 0;
    virtual void StageStart(const StageStartEvent& event) = 0;
    virtual void StageEnd(const StageEndEvent& event) = 0;
    virtual void ArenaStart(const ArenaStartEvent& event) = 0;
    virtual void ArenaEnd(const ArenaEndEvent& event) = 0;
    virtual void ArenaLeaguePromotion(int rank) = 0;
    virtual void ArenaLeaderboardEnd(int rank, int place, int trophies) = 0; // won while the board ran
    virtual void ArenaSeasonEnd(int season, int rank, int wins, int losses) = 0;
    virtual void DungeonStart(const DungeonStartEvent& event) = 0;
    virtual void DungeonEnd(const DungeonEndEvent& event) = 0;
    virtual void EmpireStart(const EmpireStartEvent& event) = 0;
    virtual void EmpireEnd(const EmpireEndEvent& event) = 0;
    virtual void EmpireFinish(std::string_view name, int progress, bool completed) = 0;
    virtual void TutorialStep(int stepNumber, std::string_view stepName) = 0;
    virtual void ExclusiveCardShown(std::string_view cardName) = 0;
    virtual void Upgrade(UpgradeType type, std::string_view name, int level) = 0;
    virtual void MinigameEnd(const MinigameEndEvent& event) = 0;
    virtual void PurchaseSkin(
        SkinType type, std::string_view skinName, std::string_view currency, double value)
        = 0;
    virtual void EquipAvatar(std::string_view avatarName) = 0;
    virtual void EquipAvatarFrame(std::string_view frameName) = 0;
    virtual void EquipNameFrame(std::string_view frameName) = 0;
    virtual void EquipNameTextColor(std::string_view colorName) = 0;
    virtual void MiniQuestClaimed(std::string_view questName, int questNumber) = 0;
    virtual void OpenCalendarOffer(bool isInFirstRow) = 0;
};

} // namespace Corvane
