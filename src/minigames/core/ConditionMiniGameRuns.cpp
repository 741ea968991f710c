#include "framework/Condition.h"
#include "minigames/core/MiniGamesService.h"

namespace Corvane {

/// A game of the fair stands at the castle.
class ConditionMiniGameRuns final : public Condition {
    DESCRIBED(ConditionMiniGameRuns, Condition)
    bool Holds(const IContext& context) const override
    {
        return !context.Service<MiniGamesService>().GetRunning().empty();
    }
};

} // namespace Corvane
