/*
 * Works out the values of tweens that leave the straight line. begin() prepares a way from the
 * start value and the duration, then at() is asked for each share of it. Swinging ways lay out
 * turning points once and ease between them; the path measures a spline, so that equal shares
 * cover equal lengths. Both keep what begin() prepared, so at() needs it first and two tweens
 * can't use the same one at once.
 */
#include "engine/motion/TweenWay.h"

#include "engine/base/Spline.h"
#include "engine/motion/Ease.h"
#include "engine/tasks/Time.h"

#include <span>

namespace eng {

namespace {

class ShortTurn final : public TweenWay {
    Vec4 at(const Vec4& from, const Vec4& to, float share) const override
    {
        // slerp may end on the negated numbers of the same rotation; this gives exactly the end
        // that was asked for.
        if (share == 1)
            return to;
        const Quat turned
            = glm::slerp(Quat(from.w, from.x, from.y, from.z), Quat(to.w, to.x, to.y, to.z), share);
        return {turned.x, turned.y, turned.z, turned.w};
    }
};

/// Swings between turning points, which lie at even distances in time; it begins and ends at rest, at 0.
class Swing : public TweenWay {
public:
    explicit Swing(float vibrations)
        : m_vibrations(vibrations)
    {
    }

private:
    void begin(const Vec4&, double seconds) override
    {
        // Two swings are the least, out and back. 10 vibrations over 0.5 seconds make 5 swings
        // with 6 points, and place() fills the 4 between the ends.
        const size_t swings = std::max<size_t>(2, cut<uint16_t>(static_cast<double>(m_vibrations) * seconds));
        m_points.assign(swings + 1, Vec3(0));
        // The first and last points stay 0, so the value leaves from its start and returns to it.
        place(std::span(m_points).subspan(1, swings - 1));
    }
    Vec4 at(const Vec4& from, const Vec4&, float share) const override
    {
        const size_t last = m_points.size() - 1;
        // Easings may overshoot; the clamp keeps the index within the points.
        const float place = std::clamp(share, 0.0f, 1.0f) * static_cast<float>(last);
        // At share 1 this stays one short of the last point, so index + 1 exists and `between`
        // becomes 1. With 5 swings, share 0.5 lies halfway between points 2 and 3.
        const size_t index = std::min(static_cast<size_t>(place), last - 1);
        const float between = ease(Ease::InOutSine, place - static_cast<float>(index));
        // The points are offsets from the start. The end value plays no part, and the fourth
        // number stays as it was.
        return from + Vec4(eng::mix(m_points[index], m_points[index + 1], between), 0);
    }
    virtual void place(std::span<Vec3> turningPoints) = 0;

    float m_vibrations;
    std::vector<Vec3> m_points;
};

// Falls evenly from 1 but doesn't reach 0, as the resting point comes after these: four points get
// 1, 0.75, 0.5 and 0.25.
float fading(size_t index, size_t count)
{
    return 1 - static_cast<float>(index) / static_cast<float>(count);
}

class Punch final : public Swing {
public:
    Punch(Vec3 strength, float vibrations, float elasticity)
        : Swing(vibrations)
        , m_strength(strength)
        , m_elasticity(elasticity)
    {
    }

private:
    void place(std::span<Vec3> turningPoints) override
    {
        // Even points go out, odd ones to the other side. Strength 1 and elasticity 0.5 give 1,
        // -0.375, 0.5 and -0.125 over four points.
        for (size_t i = 0; i < turningPoints.size(); ++i)
            turningPoints[i]
                = m_strength * (i % 2 == 0 ? 1 : -m_elasticity) * fading(i, turningPoints.size());
    }
    Vec3 m_strength;
    float m_elasticity;
};

class Shake final : public Swing {
public:
    Shake(Vec3 strength, const ShakeStyle& style)
        : Swing(style.vibrations)
        , m_strength(strength)
        , m_style(style)
    {
    }

private:
    void place(std::span<Vec3> turningPoints) override
    {
        m_random = static_cast<uint32_t>(Time::current().frame()); // the same in every run, another each time
        Vec3 direction = normalise(Vec3(random(), random(), random()) - 0.5f);
        for (size_t i = 0; i < turningPoints.size(); ++i) {
            // Each angle lies within plus or minus `randomness` degrees.
            const Vec3 turn = (Vec3(random(), random(), random()) - 0.5f) * 2.0f * m_style.randomness;
            // The minus sends each swing back across the middle before it is turned aside.
            // Strength is applied per axis afterwards, so an axis with strength 0 stays still.
            direction = fromAngles(turn) * -direction;
            turningPoints[i] = m_strength * direction * (m_style.fades ? fading(i, turningPoints.size()) : 1);
        }
    }
    /// 0..1. Its own, so that a shaking camera doesn't change what the game draws from its generators.
    float random()
    {
        // Unsigned overflow wraps, as the generator needs. The upper 24 bits fit a float exactly,
        // so the result stays below 1.
        m_random = m_random * 1664525 + 1013904223;
        return static_cast<float>(m_random >> 8) / static_cast<float>(1 << 24);
    }
    Vec3 m_strength;
    ShakeStyle m_style;
    uint32_t m_random = 0;
};

class Path final : public TweenWay {
public:
    explicit Path(std::vector<Vec3> points)
        : m_points(std::move(points))
    {
    }

private:
    static constexpr size_t SamplesPerSegment = 10;

    void begin(const Vec4& from, double) override
    {
        // Samples the curve anew from the present start. Point 0 is that start, and indices past
        // the end repeat the last point, which gives the outer segments their missing neighbours.
        // Without points only the start is sampled, and the value rests there.
        const Vec3 start(from);
        const auto point
            = [&](size_t i) { return i == 0 ? start : m_points[std::min(i, m_points.size()) - 1]; };
        m_samples.assign(1, {start, 0});
        for (size_t i = 0; i < m_points.size(); ++i) {
            const Vec3 a = point(i == 0 ? 0 : i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
            // The last sample of a segment is the given point itself, so the curve meets it
            // without rounding.
            for (size_t sample = 1; sample <= SamplesPerSegment; ++sample)
                add(sample == SamplesPerSegment
                        ? c
                        : splineBetween(a, b, c, d, static_cast<float>(sample) / SamplesPerSegment));
        }
    }
    Vec4 at(const Vec4&, const Vec4&, float share) const override
    {
        // Looks up by length, not by spline parameter. With samples at distances 0, 2 and 6, a
        // share of 0.5 has travelled 3, a quarter of the way from the second to the third.
        const float travelled = share * m_samples.back().distance;
        // Finds the first sample strictly farther on, so the division below can't be by 0 even
        // where points coincide.
        const auto after = std::upper_bound(m_samples.begin(), m_samples.end(), travelled,
            [](float distance, const Sample& sample) { return distance < sample.distance; });
        // Shares of 1 and more stay at the last place, those below 0 at the first.
        if (after == m_samples.end())
            return Vec4(m_samples.back().place, 0);
        if (after == m_samples.begin())
            return Vec4(m_samples.front().place, 0);
        const Sample& before = *(after - 1);
        return Vec4(eng::mix(before.place, after->place,
                        (travelled - before.distance) / (after->distance - before.distance)),
            0);
    }

    void add(Vec3 place)
    {
        // This reference is used up before push_back can move the samples.
        const Sample& last = m_samples.back();
        m_samples.push_back({place, last.distance + glm::distance(last.place, place)});
    }

    struct Sample {
        Vec3 place;
        float distance; // travelled from the start
    };
    std::vector<Vec3> m_points;
    std::vector<Sample> m_samples;
};

} // namespace

// One instance serves all callers, because it keeps nothing between calls. The other ways store
// their points and are made anew each time.
std::shared_ptr<TweenWay> shortTurn()
{
    static const auto way = std::make_shared<ShortTurn>();
    return way;
}

std::shared_ptr<TweenWay> punch(Vec3 strength, float vibrations, float elasticity)
{
    return std::make_shared<Punch>(strength, vibrations, elasticity);
}

std::shared_ptr<TweenWay> shake(Vec3 strength, const ShakeStyle& style)
{
    return std::make_shared<Shake>(strength, style);
}

std::shared_ptr<TweenWay> pathThrough(std::vector<Vec3> points)
{
    return std::make_shared<Path>(std::move(points));
}

} // namespace eng
