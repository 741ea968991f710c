#pragma once

#include "minigames/core/MiniGameDataBase.h"
#include "minigames/wheel/MiniGameWheelSettings.h"

namespace Corvane {

// Saved games hold these as vectors.

struct WheelRound {
    DESCRIBED(WheelRound)
    FIELD(int, Tile, eng::storedAs("x")) = 0; // landed on last
    FIELD(int, Seed, eng::storedAs("y")) = 0; // 0: none has begun
};

struct WheelRewards {
    DESCRIBED(WheelRewards)
    FIELD(int, LockedHeroes, eng::storedAs("x")) = 0; // bits: the tiles where one was still locked
};

class MiniGameWheelData final : public MiniGameDataBase {
    DESCRIBED(MiniGameWheelData, MiniGameDataBase)
public:
    FIELD(WheelRound, m_Round, eng::storedAs("m_WheelGameData"));
    FIELD(WheelRewards, m_Rewards, eng::storedAs("m_RewardData"));
    FIELD(std::vector<int>, m_PreviousMoves); // the tiles of this round
    FIELD(float, m_CurrentZRotation) = 0; // how far the wheel is turned, 0 to 360, clockwise
};

struct WheelTile {
    EWheelTileType TileType = EWheelTileType::Common;
    InventoryItemCreateData Reward; // no item: a multiplier
};

/// The wheel's rules. The legendary tile wins the round. Each other landing changes the wheel: a multiplier
/// doubles all rewards, any other tile doubles its own and climbs one rarity. One move before the round's end
/// a multiplier becomes legendary.
///
/// All of it follows from the saved data: whoever makes the board anew sees the same.
class WheelBoard {
public:
    WheelBoard(const MiniGameWheelSettings& settings, MiniGameWheelData& data, std::vector<HeroCard> heroes);

    const std::vector<WheelTile>& Tiles() const { return m_Tiles; }

    enum class Round { GoesOn, Won, Lost };
    struct Landing {
        size_t Tile = 0;
        float Rotation = 0; // of the wheel that shows it
        ItemList Rewards; // for the player
        Round EndsRound = Round::GoesOn;
        std::vector<WheelTile> Changed; // what it made of the tiles, before the next round's come
    };
    Landing Spin(eng::Generator& random);

private:
    void StartRound();
    void Build();
    void Change(size_t tile, size_t moves);
    size_t PickTile(eng::Generator& random) const;
    InventoryItemCreateData RewardOf(EWheelTileType type, size_t tile);

    const MiniGameWheelSettings& m_Settings;
    MiniGameWheelData& m_Data;
    const std::vector<HeroCard> m_Heroes;
    std::vector<WheelTile> m_Tiles;
};

} // namespace Corvane
