#pragma once

#include "engine/base/Maths.h"

#include <span>
#include <type_traits>
#include <utility>

namespace eng {

[[noreturn]] void throwBadRange(double low, double high);

/// What every source of chance can do, once it gives 64 even bits: `uint64_t bits()`.
template <class Source> class Chances {
public:
    /// Whole numbers: low to high, without high; equal bounds give that bound. Fractions: both ends included.
    template <class A, class B> auto range(A low, B high)
    {
        using Number = std::common_type_t<A, B>;
        if (!(low <= high))
            throwBadRange(static_cast<double>(low), static_cast<double>(high));
        if constexpr (std::is_floating_point_v<Number>) {
            const double share = static_cast<double>(source().bits() >> 11) / ((1ull << 53) - 1);
            return std::min<Number>(
                static_cast<Number>(low + (static_cast<double>(high) - low) * share), high);
        } else {
            const uint64_t count = static_cast<uint64_t>(high) - static_cast<uint64_t>(low);
            return count == 0 ? static_cast<Number>(low) : static_cast<Number>(low + below(count));
        }
    }
    /// 0 up to 1, but never 1.
    double share() { return static_cast<double>(source().bits() >> 11) / (1ull << 53); }
    Vec2 inUnitCircle()
    {
        while (true) {
            const Vec2 point(range(-1.f, 1.f), range(-1.f, 1.f));
            if (glm::dot(point, point) <= 1)
                return point;
        }
    }
    /// Every order is as likely as any other.
    template <class List> void shuffle(List& list)
    {
        for (size_t i = std::size(list); i > 1; --i) {
            using std::swap;
            swap(list[i - 1], list[below(i)]);
        }
    }

private:
    Source& source() { return static_cast<Source&>(*this); }
    /// Draws again in the rare case that would favour the low numbers.
    uint64_t below(uint64_t count)
    {
        const uint64_t surplus = -count % count;
        while (true) {
            const unsigned __int128 product = static_cast<unsigned __int128>(source().bits()) * count;
            if (static_cast<uint64_t>(product) >= surplus)
                return static_cast<uint64_t>(product >> 64);
        }
    }
};

/// A sequence that follows from its seed alone. Saved seeds replay it on every machine, so neither the
/// numbers nor how `Chances` uses them may ever change.
class Generator : public Chances<Generator> {
public:
    explicit Generator(uint32_t seed = 0)
        : m_state(seed)
    {
    }
    void seed(uint32_t seed) { m_state = seed; }
    void seedFreshly();
    uint64_t bits()
    {
        uint64_t mixed = m_state += 0x9E3779B97F4A7C15u;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9u;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBu;
        return mixed ^ mixed >> 31;
    }

private:
    uint64_t m_state;
};

/// The one generator for all that needs no sequence of its own. Main thread only.
Generator& sharedRandom();
/// The same for what is only seen, heard or felt: from one seed a battle must go the same way, whatever is
/// shown.
Generator& visualRandom();

/// The system's own source, for what nobody may foresee.
class StrongRandom : public Chances<StrongRandom> {
public:
    static void fill(std::span<uint8_t> bytes);
    uint64_t bits();
};

/// Gradient noise over the plane: smooth, about 0 to 1, 0.5 at whole numbers.
float noise(float x, float y);

} // namespace eng
