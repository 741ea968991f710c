#pragma once

#include "minigames/core/OpenedPlacesData.h"
#include "minigames/orbs/MiniGameOrbSettings.h"

namespace Corvane {

struct OrbBox {
    RaritySettingId Rarity;
    InventoryItemCreateData Reward;
    bool IsOpened = false;
};

/// The rules of the lanterns. Each one stays open until the golden one is: that wins, and all hang closed
/// again with new rewards. Whoever makes the board anew from the saved data sees the same.
class OrbBoard {
public:
    OrbBoard(const MiniGameOrbSettings& settings, OpenedPlacesData& data, std::vector<HeroCard> heroes);

    const std::vector<OrbBox>& Boxes() const { return m_Boxes; }

    struct Roll {
        std::vector<size_t> OrbIndexPath; // the boxes that light up in turn; the last one opens
        InventoryItemCreateData Reward;
        RaritySettingId Rarity; // of the box that it was in
        bool LegendaryOpen = false; // it has won, and the board is a new one
    };
    Roll DoRoll(eng::Generator& random);

private:
    void Fill();
    std::vector<size_t> FindPath(
        size_t picked, const std::vector<size_t>& closed, eng::Generator& random) const;

    const MiniGameOrbSettings& m_Settings;
    OpenedPlacesData& m_Data;
    const std::vector<HeroCard> m_Heroes;
    std::vector<OrbBox> m_Boxes;
};

} // namespace Corvane
