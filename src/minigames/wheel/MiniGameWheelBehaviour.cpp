#include "minigames/wheel/MiniGameWheelBehaviour.h"

namespace Corvane {

std::unique_ptr<BaseEventeryEventBehaviour> MiniGameWheelSettings::CreateEventBehaviour() const
{
    return std::make_unique<MiniGameWheelBehaviour>();
}

std::optional<WheelBoard::Landing> MiniGameWheelBehaviour::TrySpin()
{
    if (!PayTickets(1))
        return {};
    WheelBoard::Landing landing = GetBoard().Spin(eng::sharedRandom());
    Grant(landing.Rewards);
    return landing;
}

} // namespace Corvane
