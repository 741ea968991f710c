#pragma once

#include <string>
#include <vector>

namespace Corvane {

/// What a new player meets, or never does, who wins every stage with all its stars.
struct FirstJourney {
    std::vector<std::string> Mistakes; // stages and acts that never open
    std::vector<std::string> Hints; // quests of a day or a week that he can't do yet

    /// Plays it, without the battles. The settings must stand.
    static FirstJourney Play();
};

} // namespace Corvane
