/*
 * Runs stereo samples through a chain of filters, separately for each ear, and gathers the mean
 * power of each finished tenth of a second. Windows averages four neighbouring tenths at a time;
 * Loudest and Median pick one of these windows and turn it into LUFS only then. Filter state and
 * the tenth that has begun outlast a call of Add, so the parts of a sound must come in order.
 * Nothing resets them: each sound needs an object of its own.
 */
#include "designer/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Corvane {

namespace {

constexpr int Tenth = 4800; // samples
constexpr double Silent = -70; // LUFS

double ToLufs(double power)
{
    return power > 0 ? std::max(10 * std::log10(power) - 0.691, Silent) : Silent;
}

} // namespace

Loudness::Loudness(Through speaker)
    : m_Filters{
          {{1.53512485958697, -2.69169618940638, 1.19839281085285}, {-1.69065929318241, 0.73248077421585}},
          {{1, -2, 1}, {-1.99004745483398, 0.99007225036621}},
      }
{
    // Butterworth of the fourth order: 400 Hz are 3 dB down, 200 Hz are 24.
    if (speaker == Through::Phone)
        for (const double damping : {0.9238795325, 0.3826834324}) {
            // The tangent makes up for the way a digital filter bends frequencies, so that the
            // edge lies at 400 Hz.
            const double k = std::tan(3.14159265358979 * 400 / 48000);
            const double scale = 1 / (1 + 2 * damping * k + k * k);
            m_Filters.push_back({{scale, -2 * scale, scale},
                {2 * (k * k - 1) * scale, (1 - 2 * damping * k + k * k) * scale}});
        }
}

double Loudness::Filter::operator()(double sample, int ear)
{
    auto& [first, second] = State[static_cast<size_t>(ear)];
    const double result = B[0] * sample + first;
    // This needs the old second, so it must come before second is overwritten.
    first = B[1] * sample - A[0] * result + second;
    second = B[2] * sample - A[1] * result;
    return result;
}

void Loudness::Add(std::span<const eng::Vec2> samples)
{
    for (const eng::Vec2 sample : samples) {
        for (const int ear : {0, 1}) {
            auto heard = static_cast<double>(sample[ear]);
            for (Filter& filter : m_Filters)
                heard = filter(heard, ear);
            m_Power += heard * heard;
        }
        if (++m_Count < Tenth)
            continue;
        m_Tenths.push_back(m_Power / Tenth);
        m_Power = 0;
        m_Count = 0;
    }
}

std::vector<double> Loudness::Windows() const
{
    constexpr size_t Length = 4;
    std::vector<double> windows;
    // Written as a sum because size() - Length would wrap around below four tenths. Five tenths
    // give two windows, three give none.
    for (size_t i = 0; i + Length <= m_Tenths.size(); ++i)
        windows.push_back(std::accumulate(&m_Tenths[i], &m_Tenths[i] + Length, 0.) / Length);
    return windows;
}

double Loudness::Loudest() const
{
    const std::vector<double> windows = Windows();
    return ToLufs(windows.empty() ? 0 : *std::ranges::max_element(windows));
}

double Loudness::Median() const
{
    std::vector<double> windows = Windows();
    std::erase_if(windows, [](double power) { return ToLufs(power) <= Silent; });
    if (windows.empty())
        return Silent;
    // Of an even number it takes the upper middle: of four windows the third in order.
    const auto middle = windows.begin() + std::ssize(windows) / 2;
    std::ranges::nth_element(windows, middle);
    return ToLufs(*middle);
}

} // namespace Corvane
