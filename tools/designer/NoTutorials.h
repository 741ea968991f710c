#pragma once

namespace Corvane {

/// While it lives, settings load with all tutorials switched off: for players who know the game.
class NoTutorials {
public:
    NoTutorials();
    NoTutorials(const NoTutorials&) = delete;
    ~NoTutorials();
};

} // namespace Corvane
