/*
 * Blends a colour and an opacity for a time: Gradient::at looks up the two lists of keys apart,
 * each through Neighbours, and lets the second set the alpha of the first.
 */
#include "engine/data/Gradient.h"

#include <algorithm>

namespace eng {

namespace {

/// The two keys around a time (twice the outermost one outside) and how far it is between them.
template <class Key> struct Neighbours {
    Neighbours(const std::vector<Key>& keys, float time)
    {
        // The first key later than `time`: with keys at 0.2 and 0.6, a time of 0.3 gets a share of
        // 0.25. `keys` must hold at least one entry.
        const auto next = std::upper_bound(
            keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
        before = &(next == keys.begin() ? *next : next[-1]);
        after = &(next == keys.end() ? next[-1] : *next);
        // Outside the keys both pointers are one key, and dividing would be by zero.
        if (after->time > before->time)
            share = (time - before->time) / (after->time - before->time);
    }
    const Key* before;
    const Key* after;
    float share = 0;
};

} // namespace

Colour Gradient::at(float time) const
{
    Colour colour;
    if (!colours.empty()) {
        const Neighbours<ColourKey> keys(colours, time);
        colour = keys.before->colour * (1 - keys.share) + keys.after->colour * keys.share;
    }
    colour.a = 1;
    if (!alphas.empty()) {
        const Neighbours<AlphaKey> keys(alphas, time);
        colour.a = mix(keys.before->alpha, keys.after->alpha, keys.share);
    }
    return colour;
}

} // namespace eng
