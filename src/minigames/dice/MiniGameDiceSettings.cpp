#include "minigames/dice/MiniGameDiceSettings.h"

namespace Corvane {

namespace {

std::vector<std::string> MistakesOf(
    const DiceBonusSettings& bonus, const std::string& name, size_t tiles, size_t mostMultipliers = 0)
{
    std::vector<std::string> mistakes;
    if (bonus.TileTiers.size() != tiles)
        mistakes.push_back("must have " + std::to_string(tiles) + " tiles for " + name);
    if (bonus.Multipliers.size() > mostMultipliers)
        mistakes.push_back(
            "may have " + std::to_string(mostMultipliers) + " multipliers at most for " + name);
    for (size_t tier = 0; tier < bonus.Tiers.size(); ++tier) {
        if (bonus.Tiers[tier].Rewards.empty())
            mistakes.push_back("has a tier without prizes for " + name);
        if (std::ranges::count(bonus.TileTiers, static_cast<int>(tier)) == 0)
            mistakes.push_back("shows no tile of a tier that can be won in " + name);
    }
    for (const int tier : bonus.TileTiers)
        if (tier < 0 || tier >= static_cast<int>(bonus.Tiers.size()))
            mistakes.push_back("shows a tile without a tier in " + name);
    return mistakes;
}

} // namespace

std::vector<std::string> MiniGameDiceSettings::GetMistakes() const
{
    std::vector<std::string> mistakes = MiniGameBaseSettings::GetMistakes();
    const auto add = [&](const std::vector<std::string>& more) {
        mistakes.insert(mistakes.end(), more.begin(), more.end());
    };
    if (m_TileSetup.size() != TileCount)
        mistakes.emplace_back("must have 24 tiles");
    for (const MiniGameDiceTileSetup& tile : m_TileSetup) {
        if (tile.m_TileType == EDiceGameTileType::ScoreReward
            && (tile.m_Tier < 0 || tile.m_Tier >= static_cast<int>(m_ScoreRewardsPerTier.size())))
            mistakes.emplace_back("has a tile whose points aren't told");
        if (tile.m_TileType == EDiceGameTileType::Gift && m_PossibleGiftRewards.empty())
            mistakes.emplace_back("has no gifts");
    }
    if (m_PossibleBets.empty() || m_PossibleBets.front() < 1 || !std::ranges::is_sorted(m_PossibleBets))
        mistakes.emplace_back("needs bets that rise");
    add(MistakesOf(m_Wheel, "the wheel", WheelTiles));
    add(MistakesOf(m_Slot, "the slot machine", SlotTiles, MostMultipliers));
    add(MistakesOf(m_Roulette, "the roulette", RouletteTiles));
    return mistakes;
}

} // namespace Corvane
