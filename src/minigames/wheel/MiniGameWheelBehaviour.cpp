/*
 * Checks the settings of the wheel game and sells its spins. A spin is paid before the board
 * moves, and its rewards are granted before the screen shows anything, so leaving halfway costs
 * the player nothing.
 */
#include "minigames/wheel/MiniGameWheelBehaviour.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<MiniGameWheelSettings> Checked([](const MiniGameWheelSettings& game) {
    Mistakes mistakes;
    if (game.m_TileStartingSetups.empty() || game.MaxMoves < 1)
        mistakes.emplace_back("needs a layout and at least one move");
    for (const MiniGameWheelTileStartingSetup& layout : game.m_TileStartingSetups)
        if (layout.TileTypes.size() != game.TileCount)
            mistakes.emplace_back("has a layout without 8 tiles");
    // Walks the enumeration by number up to Legendary, so a type added after that one would go
    // unchecked. Both a missing entry and a double one are mistakes.
    for (int type = 0; type <= static_cast<int>(EWheelTileType::Legendary); ++type)
        if (std::ranges::count(game.m_TileRewardsSettings, static_cast<EWheelTileType>(type),
                &MiniGameWheelTileRewardsSetting::TileType)
            != 1)
            mistakes.push_back(
                "must tell the rewards of " + eng::nameOf(static_cast<EWheelTileType>(type)) + " once");
    return mistakes;
});

} // namespace

std::unique_ptr<BaseEventeryEventBehaviour> MiniGameWheelSettings::CreateEventBehaviour() const
{
    return std::make_unique<MiniGameWheelBehaviour>();
}

std::optional<WheelBoard::Landing> MiniGameWheelBehaviour::TrySpin()
{
    if (!PayTickets(1))
        return {};
    WheelBoard::Landing landing = GetBoard().Spin(eng::sharedRandom());
    // The list is empty when a multiplier was hit, as the screen also assumes.
    Grant(landing.Rewards);
    return landing;
}

} // namespace Corvane
