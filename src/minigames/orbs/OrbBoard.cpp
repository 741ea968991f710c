/*
 * Keeps the boxes in step with the saved data and decides what a ticket opens. DoRoll picks the
 * box by weight first and then makes up a path that leads to it, so the light has no say in the
 * result. Opening changes the saved data and m_Boxes together; after a big win, both start afresh.
 */
#include "minigames/orbs/OrbBoard.h"

namespace Corvane {

OrbBoard::OrbBoard(const MiniGameOrbSettings& settings, OpenedPlacesData& data, std::vector<HeroCard> heroes)
    : m_Settings(settings)
    , m_Data(data)
    , m_Heroes(std::move(heroes))
{
    if (m_Data.IsNewBoard())
        m_Data.CloseAll();
    Fill();
    const bool isGoldOpen = std::ranges::any_of(
        m_Boxes, [&](const OrbBox& box) { return box.IsOpened && box.Rarity == m_Settings.m_MaxTier; });
    if (!isGoldOpen)
        return;
    m_Data.CloseAll(); // other settings have hung it where another one was opened
    Fill();
}

void OrbBoard::Fill()
{
    m_Boxes.clear();
    for (const RaritySettingId& rarity : m_Settings.m_OrbBoxSettings) {
        // The size before the push is the index of the new box, and the saved data knows the box
        // by that number.
        const size_t place = m_Boxes.size();
        m_Boxes.push_back({rarity, m_Data.DrawReward(m_Settings.GetRewards(rarity), place, m_Heroes),
            m_Data.IsOpened(place)});
    }
}

OrbBoard::Roll OrbBoard::DoRoll(eng::Generator& random)
{
    std::vector<size_t> closed;
    std::vector<float> weights;
    for (size_t i = 0; i < m_Boxes.size(); ++i)
        if (!m_Boxes[i].IsOpened) {
            closed.push_back(i);
            // The weight counts for the box, not for its rarity: two closed boxes of one rarity
            // put it in twice. Opened boxes drop out, so the golden one gets likelier as the board
            // empties.
            weights.push_back(m_Settings.GetRewards(m_Boxes[i].Rarity).RarityWinProbability);
        }
    const size_t picked = closed.at(PickPlace(weights, random)); // the golden one is always closed
    Roll roll;
    roll.OrbIndexPath = FindPath(picked, closed, random);
    // Copied before Fill below replaces the boxes, or the player would be told of a prize from the
    // new board.
    roll.Reward = m_Boxes[picked].Reward;
    roll.Rarity = m_Boxes[picked].Rarity;
    roll.LegendaryOpen = roll.Rarity == m_Settings.m_MaxTier;
    if (roll.LegendaryOpen) {
        m_Data.AddBigRewardProgress(1);
        m_Data.CloseAll();
        Fill();
    } else {
        m_Data.Open(picked);
        m_Boxes[picked].IsOpened = true;
    }
    return roll;
}

/// Over closed boxes, never twice in a row over the same.
std::vector<size_t> OrbBoard::FindPath(
    size_t picked, const std::vector<size_t>& closed, eng::Generator& random) const
{
    std::vector<size_t> path{picked};
    // With a single closed box the search below for a different one would never end.
    if (closed.size() < 2)
        return path;
    // The path is built from its end. With 4 and 6 the draw gives 4 or 5; a 4 adds three boxes to
    // the picked one, and the reversal puts that one last.
    for (int steps = random.range(m_Settings.m_MinMaxSteps.x, m_Settings.m_MinMaxSteps.y); steps > 1;
        --steps) {
        size_t next;
        do
            next = closed[random.range(size_t{0}, closed.size())];
        while (next == path.back());
        path.push_back(next);
    }
    std::ranges::reverse(path);
    return path;
}

} // namespace Corvane
