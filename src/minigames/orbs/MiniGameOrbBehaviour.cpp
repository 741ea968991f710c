#include "minigames/orbs/MiniGameOrbBehaviour.h"

namespace Corvane {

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
