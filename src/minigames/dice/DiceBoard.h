#pragma once

#include "engine/data/Random.h"
#include "minigames/core/MiniGameDataBase.h"
#include "minigames/dice/MiniGameDiceSettings.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct DiceNumbers {
    DESCRIBED(DiceNumbers)
    FIELD(int, Tile, eng::storedAs("x")) = -1; // of the token; -1: before the first
    FIELD(int, Bet, eng::storedAs("y")) = 1;
    FIELD(int, BonusWaits, eng::storedAs("z")) = 0; // 1: a bonus game is to be played
    FIELD(int, BonusSeed, eng::storedAs("w")) = 0;
};

class MiniGameDiceData final : public MiniGameDataBase {
    DESCRIBED(MiniGameDiceData, MiniGameDataBase)
public:
    FIELD(DiceNumbers, m_Numbers, eng::storedAs("m_DiceGameData"));
};

/// The rules of the dice board. Whoever makes it anew from the saved data sees the same, down to the prizes
/// of a bonus game that is still to be played.
class DiceBoard {
public:
    DiceBoard(const MiniGameDiceSettings& settings, MiniGameDiceData& data)
        : m_Settings(settings)
        , m_Data(data)
    {
    }

    int GetTile() const { return m_Data.m_Numbers.Tile; } // -1: the token stands before the first one
    EDiceGameTileType GetTileType(int tile) const { return SetupOf(tile).m_TileType; }
    InventoryItemCreateData GetReward(
        int tile) const; // with the bet; no item for tiles without a sure reward

    int GetBet() const { return m_Data.m_Numbers.Bet; }
    void ChangeBet(); // to the next one; after the last comes the first
    bool LowerBet(int tickets); // to what they pay, if possible; false: it can stay

    struct Throw {
        eng::Int2 Dice{1};
        int From = -1, To = 0; // tiles
        EDiceGameTileType Type = EDiceGameTileType::None;
        ItemList Rewards;
        RollTableSettingId Gift; // whoever pays the rewards rolls it, and multiplies it by the bet
    };
    Throw ThrowDice(eng::Generator& random);

    // --- the bonus game that waits, if one does
    const DiceBonusSettings* GetBonus() const;
    std::vector<InventoryItemCreateData> GetBonusTiles() const; // with the bet
    struct BonusSpin {
        size_t Tile = 0, Multiplier = 0; // the second only counts for games that have some
        InventoryItemCreateData Reward;
    };
    BonusSpin SpinBonus(eng::Generator& random);

private:
    const MiniGameDiceTileSetup& SetupOf(int tile) const
    {
        return m_Settings.m_TileSetup.at(static_cast<size_t>(tile));
    }

    const MiniGameDiceSettings& m_Settings;
    MiniGameDiceData& m_Data;
};

} // namespace Corvane
