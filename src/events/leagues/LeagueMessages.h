#pragma once

#include "core/Messages.h"

namespace Corvane::LeagueMessages {

inline const MessageChannel<int> ARENA_SCORE_CHANGED("ARENA_SCORE_CHANGED", 37); // trophies won; may be 0
inline const MessageChannel<int> LEAGUE_PROMOTION("LEAGUE_PROMOTION", 36); // to that rank

} // namespace Corvane::LeagueMessages
