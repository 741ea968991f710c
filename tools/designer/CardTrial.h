#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Corvane {

/// What a short battle came to.
struct TrialFigures {
    int64_t Damage; // by the player's side
    int64_t WallHealth; // with the traps before it
    int64_t EnemyHealth; // of all who are left
    int Kills;
    double Way; // that those who are left have still to go, all together
    bool operator==(const TrialFigures&) const = default;
};

/// The same battle, fought without a card and with it: whatever differs is what the card does.
struct CardTrial {
    int Card; // its place among all cards
    bool IsOffered; // no run ever offers the others
    TrialFigures Without, With;
    bool ChangesSomething() const { return IsOffered && !(Without == With); }
};

/// One for each card that runs may offer, whose place leaves that rest when divided by so many; the game is
/// started once for them. Heroes and weapons stand at a high level.
struct TrialShare {
    int Of = 1, Rest = 0;
};
std::vector<CardTrial> TryCards(TrialShare share, uint32_t seed = 1);

/// A line for each, the strongest first. Several trials of one card are added up.
std::string DescribeTrials(const std::vector<CardTrial>& trials, const std::vector<std::string>& cardNames);

} // namespace Corvane
