/*
 * Works out what a clip shows: a running time becomes a moment within its length, and a track
 * mixes its keys there.
 */
#include "engine/motion/Clip.h"

#include <algorithm>

namespace eng {

Vec4 ClipTrack::at(float time) const
{
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time)
        ++next;
    if (next == 0)
        return keys.front().value;
    const Key& from = keys[next - 1];
    if (next == keys.size() || from.time == time)
        return from.value;
    // `to` is later than `from`, since all keys up to `time` were passed, so this never divides by
    // 0.
    const Key& to = keys[next];
    return eng::mix(from.value, to.value, eng::ease(to.ease, (time - from.time) / (to.time - from.time)));
}

float clipMoment(float time, float seconds, ClipWrap wrap)
{
    if (time >= 0 && time <= seconds)
        return time;
    if (seconds <= 0 || wrap == ClipWrap::Once || wrap == ClipWrap::Clamp)
        return std::clamp(time, 0.0f, std::max(seconds, 0.0f));
    if (wrap == ClipWrap::PingPong) {
        const float way = std::fmod(std::abs(time), 2 * seconds);
        return way <= seconds ? way : 2 * seconds - way;
    }
    const float rest = std::fmod(time, seconds);
    // With 2 seconds, -0.5 becomes 1.5 and 4 becomes 2, not 0.
    return rest < 0 ? rest + seconds : rest == 0 ? seconds : rest;
}

} // namespace eng
