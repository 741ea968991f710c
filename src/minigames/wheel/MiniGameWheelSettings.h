#pragma once

#include "engine/render/Palette.h"
#include "minigames/core/MiniGameBaseSettings.h"
#include "minigames/core/MiniGameRewards.h"

namespace Corvane {

ENUMERATION(EWheelTileType, Multiplier, Common, Uncommon, Rare, Epic, Legendary)

/// What the tiles of one type hold. Multipliers have no reward.
struct MiniGameWheelTileRewardsSetting : MiniGameRewards {
    DESCRIBED(MiniGameWheelTileRewardsSetting, MiniGameRewards)
    FIELD(EWheelTileType, TileType) = EWheelTileType::Common;
    FIELD(eng::Hue, Hue) = "steel"; // of the palette
};

struct MiniGameWheelTileStartingSetup {
    DESCRIBED(MiniGameWheelTileStartingSetup)
    FIELD(std::vector<EWheelTileType>, TileTypes); // clockwise
};

class MiniGameWheelSettings final : public MiniGameBaseSettings {
    DESCRIBED(MiniGameWheelSettings, MiniGameBaseSettings)
public:
    FIELD(std::vector<MiniGameWheelTileRewardsSetting>, m_TileRewardsSettings); // one for each type
    FIELD(std::vector<MiniGameWheelTileStartingSetup>, m_TileStartingSetups); // a round has one of them
    FIELD(int, MaxMoves) = 4; // of a round

    static constexpr size_t TileCount = 8; // of the wheel that players see

    const MiniGameWheelTileRewardsSetting& GetTileTypeSettings(EWheelTileType type) const
    {
        for (const MiniGameWheelTileRewardsSetting& each : m_TileRewardsSettings)
            if (each.TileType == type)
                return each;
        throw eng::Error(
            eng::ErrorKind::InvalidState, ToString() + " has no rewards for " + eng::nameOf(type));
    }

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
};

} // namespace Corvane
