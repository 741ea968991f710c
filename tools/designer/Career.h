#pragma once

#include "designer/Aimer.h"
#include "designer/Means.h"

#include <cstdint>
#include <vector>

namespace Corvane {

/// One battle of a career.
struct CareerBattle {
    bool IsHard; // the difficulty
    int Stage; // from 1
    int Try; // at this stage, from 1
    int Level; // of the player, before it; as the next
    int64_t Power;
    bool Win;
    int Stars;
    float WallHealth; // the share that is left
    float Progress; // the share of the waves that were beaten
    int Seconds; // at the speed that players see
    int Cards; // choices of them
    float LastCard; // the share of all enemies that had fallen before the last one
    bool HasBoss, BossAtWall; // whether it has come so far
    int Weapon; // its place among all, in the order in which players get them; 0 is the first
    Means Favoured; // by the player
    DamageBySource Damage;
};

struct CareerRules {
    int LastStage = 0; // 0: all
    bool PlaysHard = false; // everything once more, at the hard difficulty
    int Tries = 5; // then the next stage comes, though this one isn't won
    bool SpendsRewards = true; // on upgrades
    /// Each new weapon fights a few battles, and then the first one the same.
    bool TriesNewWeapons = false;
    Corvane::Hand Hand = Corvane::Hand::Clumsy; // as that of most
};

/// Somebody goes through the campaign: chance picks the cards, and after each battle all that was won goes
/// into upgrades. The same seed gives the same career.
std::vector<CareerBattle> PlayCareer(const CareerRules& rules, uint32_t seed);

} // namespace Corvane
