#pragma once

namespace Corvane {

class IContext;

/// Takes all that waits for the player free of charge: rewards of quests, awards, the bestiary and the
/// season, what the castle has earned and its buildings have made. Builds those, too.
void CollectAll(IContext& context);

} // namespace Corvane
