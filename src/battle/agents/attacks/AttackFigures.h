#pragma once

namespace Corvane {

/// The figures that a shot flies with.
struct ShotFigures {
    float Speed = 0; // units a second
    float Size = 1;
    float AttackRadiusMax = 0; // its reach
    int Penetration = 0; // enemies that it flies through before the last
    int Bounce = 0; // off walls
    int HitCount = 0; // pulses, of kinds that stay
    float HitInterval = 0; // seconds between them
};

/// All figures of one attack, with the bonuses of the moment. Whoever attacks asks for them once.
struct AttackFigures : ShotFigures {
    float AttackRadiusMin = 0;
    int ProjectilesCount = 0; // shots of a volley
    float AttackDelay = 0; // seconds from one of them to the next
    int TargetChain = 0; // targets that it leaps on to
    int FireAgain = 0; // volleys that follow
    float FireAgainInterval = 0; // seconds between them
    float MaxRadiusIncrease = 1; // times the reach, of their search
};

} // namespace Corvane
