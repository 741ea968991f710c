#pragma once

#include "engine/base/Maths.h"

#include <array>
#include <span>
#include <vector>

namespace Corvane {

/// How loud a sound is to the ear, as broadcasters measure it (ITU-R BS.1770), in LUFS.
class Loudness {
public:
    enum class Through { Headphones, Phone }; // a phone's speaker gives next to nothing below 400 Hz
    explicit Loudness(Through speaker);

    void Add(std::span<const eng::Vec2> samples); // 48,000 a second; in as many parts as you like
    double Loudest() const; // 0.4 s
    double Median() const; // half of the time it is louder; without silence

private:
    /// Two poles and two zeros.
    struct Filter {
        std::array<double, 3> B;
        std::array<double, 2> A;
        std::array<std::array<double, 2>, 2> State{}; // of each ear
        double operator()(double sample, int ear);
    };
    std::vector<double> Windows() const; // the power of 0.4 s, each 0.1 s later than the one before

    std::vector<Filter> m_Filters;
    std::vector<double> m_Tenths; // the power of each tenth of a second
    double m_Power = 0; // of the one that has begun
    int m_Count = 0; // its samples
};

} // namespace Corvane
