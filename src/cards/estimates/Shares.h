#pragma once

/// What the estimates take for granted of battles. `tools/balance cards` tells what cards had promised in
/// whole stages, and what they did there: look at it after each change. Where a value comes from:
///   fitted     to what cards did in some thousand simulated battles
///   settings   follows from most enemies' settings and the length of the field
///   reckoned   nobody has measured it alone
namespace Corvane::Share {

// clang-format off

// --- whom a shot meets                value       unit                    from       what it is
constexpr double NextBehind           = 0.7;     // chance                  fitted     another one stands in the way
constexpr double FartherBehind        = 0.55;    // of the one before       fitted     and one behind him
constexpr double BesideTheTarget      = 0.5;     // chance                  fitted     a shot that isn't aimed hits
constexpr double TowardsTheMiddle     = 0.8;     // of the first one        fitted     a second shot of a volley: most stand there
constexpr double TowardsTheEdge       = 0.2;     // of the first one        fitted     a third one
constexpr double QuickEnough          = 30;      // units a second          fitted     slower ones come too late for those beside
constexpr double Neighbours           = 0.3;     // enemies, for each unit  fitted     of the shot's width above 1
constexpr double WideWay              = 0.2;     // times more, for each    fitted     of those behind
constexpr double AfterWalls           = 0.155;   // enemies                 fitted     each time it bounces, for each that it pierces
constexpr double StraightToWalls      = 0.35;    // chance                  fitted     a shot comes there that pierces nobody
constexpr double SomebodyAtTheEnd     = 0.8;     // chance for each pierced reckoned   a shot still ends at somebody
constexpr double AimedToTheEnd        = 0.25;    // chance                  fitted     players hit whom a blast is meant for
constexpr double Aimed                = 0.5;     // of all shots            fitted     fingers hold them on somebody
constexpr double KillsOfUsualHit      = 1. / 3;  // enemies                 reckoned   who fall, if nobody knows whom
constexpr double LastHitWasted        = 0.5;     // of a hit                reckoned   nobody loses more than he has

// --- who comes
constexpr double WayToTheWall         = 20;      // seconds                 settings   after the last one has come
constexpr double FightWithLastBoss    = 30;      // seconds                 reckoned
constexpr double UsualCrowd           = 0.5;     // enemies a second        reckoned   in which the above holds
constexpr double SideThinsCrowd       = 0.2;     // times fewer             fitted     stand close, if the side could do all that comes
constexpr double DensestCrowd         = 1.3;     // of the usual one        fitted     more don't come nearer to each other
constexpr double WavesHurry           = 1.3;     // times faster            fitted     once nobody is left before them

// --- what is left for somebody
constexpr double HealthNearTheWall    = 0.45;    // of an enemy's           fitted     others have shot before
constexpr double LastWaves            = 2.1;     // times what comes        fitted     on average: the last waves are the largest
constexpr double CardsToCome          = 0.1;     // of all that comes       fitted     those whom they bring could do
constexpr double MoreAtTheWall        = 0.8;     // of further wall's shots fitted     still find somebody

// --- what a tenth more is worth in a whole battle, when upgrades are compared
constexpr double OfWeapon             = 0.5;     // tenths                  reckoned
constexpr double OfHeroes             = 0.35;    // tenths                  reckoned
constexpr double OfTraps              = 0.05;    // tenths                  fitted     by the damage that they do
constexpr double OfWall               = 0.25;    // tenths                  reckoned

// clang-format on

} // namespace Corvane::Share
