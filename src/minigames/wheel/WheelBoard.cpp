#include "minigames/wheel/WheelBoard.h"

#include <cmath>

namespace Corvane {

WheelBoard::WheelBoard(
    const MiniGameWheelSettings& settings, MiniGameWheelData& data, std::vector<HeroCard> heroes)
    : m_Settings(settings)
    , m_Data(data)
    , m_Heroes(std::move(heroes))
{
    if (m_Data.m_Round.Seed == 0)
        StartRound();
    else
        Build();
}

void WheelBoard::StartRound()
{
    m_Data.m_Round = {0, NewBoardSeed()};
    m_Data.m_CurrentZRotation = 0;
    m_Data.m_Rewards = {};
    m_Data.m_PreviousMoves.clear();
    Build();
}

void WheelBoard::Build()
{
    eng::Generator random(static_cast<uint32_t>(m_Data.m_Round.Seed));
    const auto& layouts = m_Settings.m_TileStartingSetups;
    m_Tiles.clear();
    for (const EWheelTileType type : layouts.at(random.range(size_t{0}, layouts.size())).TileTypes)
        m_Tiles.push_back({type, RewardOf(type, m_Tiles.size())});
    for (size_t i = 0; i < m_Data.m_PreviousMoves.size(); ++i)
        Change(static_cast<size_t>(m_Data.m_PreviousMoves[i]) % m_Tiles.size(), i + 1);
}

InventoryItemCreateData WheelBoard::RewardOf(EWheelTileType type, size_t tile)
{
    if (type == EWheelTileType::Multiplier)
        return {};
    return DrawReward(m_Settings.GetTileTypeSettings(type), m_Data.m_Round.Seed, tile, m_Heroes,
        SkippedHeroes(m_Data.m_Rewards.LockedHeroes));
}

WheelBoard::Landing WheelBoard::Spin(eng::Generator& random)
{
    Landing landing;
    landing.Tile = PickTile(random);
    const float width = 360.f / static_cast<float>(m_Tiles.size());
    const float aside = random.range(-0.45f, 0.45f); // never on the line between two tiles
    landing.Rotation
        = std::fmod((static_cast<float>(m_Tiles.size() - landing.Tile) + aside) * width + 360, 360.f);
    const WheelTile hit = m_Tiles[landing.Tile];
    if (hit.TileType != EWheelTileType::Multiplier)
        landing.Rewards.push_back(hit.Reward);

    m_Data.m_Round.Tile = static_cast<int>(landing.Tile);
    m_Data.m_CurrentZRotation = landing.Rotation;
    m_Data.m_PreviousMoves.push_back(static_cast<int>(landing.Tile));
    Change(landing.Tile, m_Data.m_PreviousMoves.size());
    landing.Changed = m_Tiles;
    if (hit.TileType == EWheelTileType::Legendary) {
        landing.EndsRound = Round::Won;
        m_Data.AddBigRewardProgress(1);
    } else if (static_cast<int>(m_Data.m_PreviousMoves.size()) >= m_Settings.MaxMoves) {
        landing.EndsRound = Round::Lost;
    }
    if (landing.EndsRound != Round::GoesOn)
        StartRound();
    return landing;
}

size_t WheelBoard::PickTile(eng::Generator& random) const
{
    std::vector<float> weights;
    for (const WheelTile& tile : m_Tiles)
        weights.push_back(m_Settings.GetTileTypeSettings(tile.TileType).RarityWinProbability);
    return PickPlace(weights, random);
}

/// What the landing on a tile does to all of them, as the round's move of that number.
void WheelBoard::Change(size_t hit, size_t moves)
{
    if (m_Tiles[hit].TileType == EWheelTileType::Legendary)
        return; // the round is won
    const auto twice
        = [](WheelTile& tile) { tile.Reward.Count = AddCounts(tile.Reward.Count, tile.Reward.Count); };
    if (m_Tiles[hit].TileType == EWheelTileType::Multiplier) {
        std::ranges::for_each(m_Tiles, twice);
    } else {
        twice(m_Tiles[hit]);
        m_Tiles[hit].TileType = static_cast<EWheelTileType>(static_cast<int>(m_Tiles[hit].TileType) + 1);
    }
    if (static_cast<int>(moves) != m_Settings.MaxMoves - 1)
        return;
    const auto multiplier = std::ranges::find(m_Tiles, EWheelTileType::Multiplier, &WheelTile::TileType);
    if (multiplier != m_Tiles.end())
        *multiplier = {EWheelTileType::Legendary,
            RewardOf(EWheelTileType::Legendary, static_cast<size_t>(multiplier - m_Tiles.begin()))};
}

} // namespace Corvane
