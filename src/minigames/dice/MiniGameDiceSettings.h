#pragma once

#include "abilities/AbilityIds.h"
#include "minigames/core/MiniGameBaseSettings.h"

namespace Corvane {

ENUMERATION(EDiceGameTileType, None, ScoreReward, DiamondReward, DiceReward, Wheel, Slot, Gift, Roulette)

struct MiniGameDiceTileSetup {
    DESCRIBED(MiniGameDiceTileSetup)
    FIELD(EDiceGameTileType, m_TileType) = EDiceGameTileType::ScoreReward;
    FIELD(int, m_Tier) = 0; // of points: a place in m_ScoreRewardsPerTier
};

/// Prizes of a bonus game that are equally good. Chance picks a tier, then one of its tiles.
struct DiceBonusTier {
    DESCRIBED(DiceBonusTier)
    FIELD(ItemList, Rewards); // a tile of the tier shows one of them
    FIELD(float, Probability) = 1; // its weight among all tiers
};

/// What may multiply the prize.
struct DiceBonusMultiplier {
    DESCRIBED(DiceBonusMultiplier)
    FIELD(int, Factor) = 1;
    FIELD(float, Probability) = 1;
};

/// A game within the game, which some tiles of the board open.
struct DiceBonusSettings {
    DESCRIBED(DiceBonusSettings)
    FIELD(ScenerySettingId, Scenery);
    FIELD(std::vector<int>, TileTiers); // of the tiles that players see
    FIELD(std::vector<DiceBonusTier>, Tiers); // the prizes, by how good they are
    FIELD(std::vector<DiceBonusMultiplier>, Multipliers); // none: the prize stays as it is
};

/// Two dice and a ring of tiles. All that a throw wins is multiplied by the bet, which is its price.
class MiniGameDiceSettings final : public MiniGameBaseSettings {
    DESCRIBED(MiniGameDiceSettings, MiniGameBaseSettings)
public:
    FIELD(std::vector<MiniGameDiceTileSetup>, m_TileSetup); // in the order in which the token walks
    FIELD(ItemSettingsID, m_ScoreCurrencySettingId); // the points, which m_WinCountRewards count
    FIELD(std::vector<int>, m_ScoreRewardsPerTier);
    FIELD(InventoryItemCreateData, m_DiceReward);
    FIELD(InventoryItemCreateData, m_DiamondReward);
    FIELD(std::vector<int>, m_PossibleBets) { 1, 2, 3, 5, 10 };
    FIELD(std::vector<RollTableSettingId>, m_PossibleGiftRewards);
    FIELD(DiceBonusSettings, m_Wheel);
    FIELD(DiceBonusSettings, m_Slot);
    FIELD(DiceBonusSettings, m_Roulette);
    FIELD(ItemSettingsID, m_MarketExchangeCurrencySettingId); // what m_MarketShopProductIds cost
    FIELD(InventoryItemCreateData, m_MarketExchangeReplacement); // of each that is left at the end
    FIELD(std::vector<ShopProductSettingsId>, m_MarketShopProductIds);
    FIELD(std::vector<SpecialOfferSettingID>, m_SpecialOffers); // the first that runs is shown at the board

    // What players see: the tiles of the board, those of its games, and what may multiply a prize there.
    static constexpr size_t TileCount = 24;
    static constexpr size_t WheelTiles = 8, SlotTiles = 6, RouletteTiles = 12, MostMultipliers = 3;

    const DiceBonusSettings* GetBonus(EDiceGameTileType type) const // none for tiles that open no game
    {
        return type == EDiceGameTileType::Wheel   ? &m_Wheel
            : type == EDiceGameTileType::Slot     ? &m_Slot
            : type == EDiceGameTileType::Roulette ? &m_Roulette
                                                  : nullptr;
    }
    std::vector<Leftover> GetLeftovers() const override
    {
        return {{m_CurrencySettingId, m_TicketReplacement}, {m_ScoreCurrencySettingId, {}},
            {m_MarketExchangeCurrencySettingId, m_MarketExchangeReplacement}};
    }
    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
};

} // namespace Corvane
