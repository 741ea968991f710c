/*
 * Checks the settings of the lantern game when they are to be used, and sells its rolls. A roll is
 * paid, decided and granted in one go, so the screen merely plays back what has already happened.
 */
#include "minigames/orbs/MiniGameOrbBehaviour.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const CheckedClass<MiniGameOrbSettings> Checked([](const MiniGameOrbSettings& game) {
    Mistakes mistakes;
    if (game.m_OrbBoxSettings.size() != game.BoxCount)
        mistakes.emplace_back("must have 11 lanterns");
    // OrbBoard counts on a closed winner: opening it is what closes the others, so without one the
    // board would run out of boxes.
    if (std::ranges::count(game.m_OrbBoxSettings, game.m_MaxTier) != 1)
        mistakes.emplace_back("must have one lantern that wins");
    for (const RaritySettingId& rarity : game.m_OrbBoxSettings)
        if (std::ranges::count(game.m_OrbRewards, rarity, &MiniGameRewards::Rarity) != 1)
            mistakes.push_back("must tell the rewards of " + rarity.ToString() + " once");
    // The second number is excluded from the draw, so equal numbers would leave nothing to draw
    // from.
    if (game.m_MinMaxSteps.x < 1 || game.m_MinMaxSteps.y <= game.m_MinMaxSteps.x)
        mistakes.emplace_back("has no steps for the light");
    return mistakes;
});

} // namespace

std::unique_ptr<BaseEventeryEventBehaviour> MiniGameOrbSettings::CreateEventBehaviour() const
{
    return std::make_unique<MiniGameOrbBehaviour>();
}

std::optional<OrbBoard::Roll> MiniGameOrbBehaviour::TryRoll()
{
    if (!PayTickets(1))
        return {};
    OrbBoard::Roll roll = GetBoard().DoRoll(eng::sharedRandom());
    Grant({roll.Reward});
    return roll;
}

} // namespace Corvane
