/*
 * Plays the dice board on its saved numbers: bet, tile, waiting bonus and bonus seed. ThrowDice
 * moves the player and, on a tile with a bonus, leaves that waiting; GetBonusTiles lists what it
 * offers, and SpinBonus picks one and ends it. Rewards are scaled by the bet and returned to the
 * caller, not put into the inventory here.
 */
#include "minigames/dice/DiceBoard.h"

#include "minigames/core/MiniGameRewards.h"

namespace Corvane {

InventoryItemCreateData DiceBoard::GetReward(int tile) const
{
    const MiniGameDiceTileSetup& setup = SetupOf(tile);
    InventoryItemCreateData reward;
    if (setup.m_TileType == EDiceGameTileType::ScoreReward)
        reward = {m_Settings.m_ScoreCurrencySettingId,
            m_Settings.m_ScoreRewardsPerTier.at(static_cast<size_t>(setup.m_Tier))};
    else if (setup.m_TileType == EDiceGameTileType::DiamondReward)
        reward = m_Settings.m_DiamondReward;
    else if (setup.m_TileType == EDiceGameTileType::DiceReward)
        reward = m_Settings.m_DiceReward;
    // A reward of 5 at bet 3 becomes 15. Tile types not handled above keep an empty Sid, by which
    // ThrowDice leaves the reward out.
    reward.Count *= GetBet();
    return reward;
}

void DiceBoard::ChangeBet()
{
    const auto& bets = m_Settings.m_PossibleBets;
    const auto bet = std::ranges::find(bets, GetBet());
    // With bets 1, 2 and 5, 2 becomes 5 and 5 wraps to 1. A saved bet that isn't in the list also
    // goes to the first.
    m_Data.m_Numbers.Bet = bet == bets.end() || bet + 1 == bets.end() ? bets.front() : *(bet + 1);
}

bool DiceBoard::LowerBet(int tickets)
{
    if (tickets >= GetBet())
        return false;
    // The last bet that fits wins, which is the highest if the list rises: with 1, 3, 10 and 7
    // tickets it is 3. If none fits, the first one stays.
    int lower = m_Settings.m_PossibleBets.front();
    for (const int bet : m_Settings.m_PossibleBets)
        if (bet <= tickets)
            lower = bet;
    // Stores the new bet and compares the old one with it, so true means that the bet really
    // changed.
    return std::exchange(m_Data.m_Numbers.Bet, lower) != lower;
}

DiceBoard::Throw DiceBoard::ThrowDice(eng::Generator& random)
{
    Throw thrown;
    thrown.Dice = {random.range(1, 7), random.range(1, 7)};
    thrown.From = GetTile();
    // The path is a ring: on 20 tiles, a throw of 5 from tile 17 ends on tile 2.
    thrown.To
        = (thrown.From + thrown.Dice.x + thrown.Dice.y) % static_cast<int>(m_Settings.m_TileSetup.size());
    thrown.Type = GetTileType(thrown.To);
    if (const InventoryItemCreateData reward = GetReward(thrown.To); !reward.Sid.IsEmpty())
        thrown.Rewards.push_back(reward);
    if (thrown.Type == EDiceGameTileType::Gift)
        thrown.Gift
            = m_Settings
                  .m_PossibleGiftRewards[random.range(size_t{0}, m_Settings.m_PossibleGiftRewards.size())];
    m_Data.m_Numbers.Tile = thrown.To;
    m_Data.m_Numbers.BonusWaits = m_Settings.GetBonus(thrown.Type) ? 1 : 0;
    // Fixed until the next throw. GetBonusTiles seeds its generator with it on each call, so the
    // tiles shown are the same ones that SpinBonus picks from.
    m_Data.m_Numbers.BonusSeed = NewBoardSeed();
    return thrown;
}

const DiceBonusSettings* DiceBoard::GetBonus() const
{
    return m_Data.m_Numbers.BonusWaits == 1 ? m_Settings.GetBonus(GetTileType(GetTile())) : nullptr;
}

std::vector<InventoryItemCreateData> DiceBoard::GetBonusTiles() const
{
    std::vector<InventoryItemCreateData> tiles;
    const DiceBonusSettings* bonus = GetBonus();
    if (!bonus)
        return tiles;
    eng::Generator random(static_cast<uint32_t>(m_Data.m_Numbers.BonusSeed));
    for (const int tier : bonus->TileTiers) {
        const ItemList& rewards = bonus->Tiers.at(static_cast<size_t>(tier)).Rewards;
        tiles.push_back(rewards.at(random.range(size_t{0}, rewards.size())));
        tiles.back().Count *= GetBet();
    }
    return tiles;
}

DiceBoard::BonusSpin DiceBoard::SpinBonus(eng::Generator& random)
{
    // May be called only while a bonus waits, as GetBonus gives null otherwise.
    const DiceBonusSettings& bonus = *GetBonus();
    std::vector<float> weights;
    // A tier with probability 0.6 on three tiles gives each 0.2, so adding tiles of a tier doesn't
    // make it likelier.
    for (const int tier : bonus.TileTiers) // tiles of one tier share its chance
        weights.push_back(bonus.Tiers[static_cast<size_t>(tier)].Probability
            / static_cast<float>(std::ranges::count(bonus.TileTiers, tier)));
    BonusSpin spin;
    spin.Tile = PickPlace(weights, random);
    spin.Reward = GetBonusTiles()[spin.Tile];
    if (!bonus.Multipliers.empty()) {
        weights.clear();
        for (const DiceBonusMultiplier& multiplier : bonus.Multipliers)
            weights.push_back(multiplier.Probability);
        spin.Multiplier = PickPlace(weights, random);
        // This comes on top of the bet: 10 at bet 2 with factor 3 gives 60.
        spin.Reward.Count *= bonus.Multipliers[spin.Multiplier].Factor;
    }
    // Cleared last, because GetBonusTiles returns an empty list once no bonus waits.
    m_Data.m_Numbers.BonusWaits = 0;
    return spin;
}

} // namespace Corvane
