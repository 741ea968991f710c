#pragma once

#include "cards/CardIds.h"
#include "engine/data/Random.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// One of these, in this amount.
struct MiniGameGroupRewards {
    DESCRIBED(MiniGameGroupRewards)
    FIELD(std::vector<ItemSettingsID>, ItemRewards);
    FIELD(int, Count) = 1;
};

/// What a field, box or card of a minigame can hold, by its rarity.
struct MiniGameRewards {
    DESCRIBED(MiniGameRewards)
    FIELD(RaritySettingId, Rarity);
    FIELD(float, RarityWinProbability) = 1; // the weight of each of them, where chance picks one
    FIELD(ItemList, ItemRewards);
    FIELD(std::vector<MiniGameGroupRewards>, ItemGroupRewards);
    FIELD(float, UnitCardsProbability) = 0.5f; // 0 to 1: it's pieces of a hero's card instead
    FIELD(int, UnitCardCount) = 10;
    FIELD(std::vector<UnitSettingId>, UnitCardPossibleRewards); // none: any hero's
};

/// One of all heroes.
struct HeroCard {
    ItemSettingsID Card;
    bool CanBeWon = false; // unlocked, and not at the highest level
};

/// Boards remember the places whose hero could not be won: they keep what lies there instead, also when the
/// hero can be won later.
class SkippedHeroes {
public:
    explicit SkippedHeroes(int& bits)
        : m_Bits(bits)
    {
    }
    bool Has(size_t place) const { return static_cast<uint32_t>(m_Bits) >> place & 1; }
    void Add(size_t place) { m_Bits = static_cast<int>(static_cast<uint32_t>(m_Bits) | 1u << place); }

private:
    int& m_Bits;
};

/// What lies at a place of a board. It follows from the board's seed and place alone.
InventoryItemCreateData DrawReward(const MiniGameRewards& rewards, int boardSeed, size_t place,
    const std::vector<HeroCard>& heroes, SkippedHeroes skipped);

int NewBoardSeed(); // from 1: boards that have 0 were never made

/// The place of one of these weights, each with the chance of its share in their sum.
size_t PickPlace(const std::vector<float>& weights, eng::Generator& random);

} // namespace Corvane
