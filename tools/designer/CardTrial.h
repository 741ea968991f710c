#pragma once

#include "designer/TrialField.h"

#include <vector>

namespace Corvane {

/// What a card is to change.
enum class CardAim { OwnDamage, AllDamage, Siege, WallLoss, WallHealth, EnemyHealth };

/// The same battle, fought without a card and with it: whatever differs is what the card does.
struct CardTrial {
    int Card = -1; // its place among all cards
    bool IsOffered = true; // no run ever offers the others
    CardAim Aim = CardAim::OwnDamage;
    TrialFigures Without{}, With{};
    bool ChangesSomething() const { return IsOffered && !(Without == With); }
};

/// For each card that runs may offer, whose place leaves that rest when divided by so many; the game is
/// started once for them.
struct TrialShare {
    int Of = 1, Rest = 0;
    int Battles = 0; // of each card; 0: until one shows a difference, and three at most
};
std::vector<CardTrial> TryCards(TrialShare share, uint32_t seed = 1);

/// A choice in the middle of some battle, which was fought on with each of its cards.
struct OfferTrial {
    int Cards[3]; // their places among all; -1: there were fewer
    int Best; // the card that helped most
};
std::vector<OfferTrial> TryOffers(int count, uint32_t seed);

} // namespace Corvane
