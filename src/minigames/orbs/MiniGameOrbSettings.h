#pragma once

#include "minigames/core/MiniGameBaseSettings.h"

namespace Corvane {

/// Lanterns on strings. For a ticket a light leaps between them and opens one.
class MiniGameOrbSettings final : public MiniGameBaseSettings {
    DESCRIBED(MiniGameOrbSettings, MiniGameBaseSettings)
public:
    FIELD(std::vector<MiniGameRewards>, m_OrbRewards); // one entry for each rarity
    FIELD(std::vector<RaritySettingId>, m_OrbBoxSettings); // of each lantern; the first hangs in the middle
    FIELD(eng::Int2, m_MinMaxSteps) { 4, 6 }; // of the light; never as many as the second
    FIELD(RaritySettingId, m_MaxTier); // of the lantern that wins, and closes all others again

    static constexpr size_t BoxCount = 11; // of those that players see

    const MiniGameRewards& GetRewards(const RaritySettingId& rarity) const
    {
        return FindRewards(m_OrbRewards, rarity);
    }

    std::unique_ptr<BaseEventeryEventBehaviour> CreateEventBehaviour() const override;
};

} // namespace Corvane
