#pragma once

#include "engine/base/Values.h"
#include "engine/types/Described.h"

#include <vector>

namespace eng {

ENUMERATION(ParticleShape,
    Shard, // a cut splinter
    Star, // a jagged flash
    Ring,
    Glow, // light without a shape
    Streak) // a tail behind the way it flies

/// One kind of particle in an effect. Pairs of numbers are the least and the most that chance picks from;
/// lengths are in the effect's own units, times in seconds.
struct ParticleEmitter {
    DESCRIBED(ParticleEmitter)
    FIELD(ParticleShape, shape) = ParticleShape::Shard;
    FIELD(std::vector<Colour>, colours) = { Colour() }; // each particle gets one of them
    FIELD(int, burst) = 0; // so many at once, `delay` after the start
    FIELD(float, rate) = 0; // so many a second, from then on
    FIELD(float, delay) = 0;
    FIELD(Vec2, life) = Vec2(0.5f, 0.5f);
    FIELD(Vec2, size) = Vec2(0.2f, 0.2f); // radius; of a streak half its width
    FIELD(float, endSize) = 1; // share of the size that it grows or shrinks to
    FIELD(float, grow) = 0; // share of its life in which it grows to its size
    FIELD(float, fade) = 0; // share of its life in which it vanishes
    FIELD(float, area) = 0; // radius of the ball in which they begin
    FIELD(Vec2, speed) = Vec2(0);
    FIELD(float, spread) = 180; // degrees around the effect's upward direction; 180: to all sides
    FIELD(float, gravity) = 0;
    FIELD(float, spin) = 0; // degrees a second, to either side
    FIELD(float, ink) = 0; // width of the outline of shards and stars; of a ring its own width
    FIELD(int, points) = 9; // of a star
    FIELD(float, dent) = 0.6f; // of a star: how far its edge comes in between the points
    FIELD(float, tail) = 0.15f; // of a streak: seconds of its way
};

} // namespace eng
