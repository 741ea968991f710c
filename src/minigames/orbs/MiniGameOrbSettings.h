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
    std::vector<std::string> GetMistakes() const override
    {
        std::vector<std::string> mistakes = MiniGameBaseSettings::GetMistakes();
        if (m_OrbBoxSettings.size() != BoxCount)
            mistakes.emplace_back("must have 11 lanterns");
        if (std::ranges::count(m_OrbBoxSettings, m_MaxTier) != 1)
            mistakes.emplace_back("must have one lantern that wins");
        for (const RaritySettingId& rarity : m_OrbBoxSettings)
            if (std::ranges::count(m_OrbRewards, rarity, &MiniGameRewards::Rarity) != 1)
                mistakes.push_back("must tell the rewards of " + rarity.ToString() + " once");
        if (m_MinMaxSteps.x < 1 || m_MinMaxSteps.y <= m_MinMaxSteps.x)
            mistakes.emplace_back("has no steps for the light");
        return mistakes;
    }
};

} // namespace Corvane
