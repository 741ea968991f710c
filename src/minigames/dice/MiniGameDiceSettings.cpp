#include "minigames/dice/MiniGameDiceSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

void CheckBonus(const DiceBonusSettings& bonus, const std::string& name, size_t tiles, size_t mostMultipliers,
    Mistakes& mistakes)
{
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
}

const CheckedClass<MiniGameDiceSettings> Checked([](const MiniGameDiceSettings& game) {
    Mistakes mistakes;
    if (game.m_TileSetup.size() != game.TileCount)
        mistakes.emplace_back("must have 24 tiles");
    for (const MiniGameDiceTileSetup& tile : game.m_TileSetup) {
        if (tile.m_TileType == EDiceGameTileType::ScoreReward
            && (tile.m_Tier < 0 || tile.m_Tier >= static_cast<int>(game.m_ScoreRewardsPerTier.size())))
            mistakes.emplace_back("has a tile whose points aren't told");
        if (tile.m_TileType == EDiceGameTileType::Gift && game.m_PossibleGiftRewards.empty())
            mistakes.emplace_back("has no gifts");
    }
    if (game.m_PossibleBets.empty() || game.m_PossibleBets.front() < 1
        || !std::ranges::is_sorted(game.m_PossibleBets))
        mistakes.emplace_back("needs bets that rise");
    CheckBonus(game.m_Wheel, "the wheel", game.WheelTiles, 0, mistakes);
    CheckBonus(game.m_Slot, "the slot machine", game.SlotTiles, game.MostMultipliers, mistakes);
    CheckBonus(game.m_Roulette, "the roulette", game.RouletteTiles, 0, mistakes);
    return mistakes;
});

} // namespace

} // namespace Corvane
