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
            const double k = std::tan(3.14159265358979 * 400 / 48000);
            const double scale = 1 / (1 + 2 * damping * k + k * k);
            m_Filters.push_back({{scale, -2 * scale, scale},
                {2 * (k * k - 1) * scale, (1 - 2 * damping * k + k * k) * scale}});
        }
}

eng::Vec2 Loudness::Filter::operator()(eng::Vec2 sample)
{
    const auto times = [](double factor, eng::Vec2 value) { return static_cast<float>(factor) * value; };
    const eng::Vec2 result = times(B[0], sample) + State[0];
    State[0] = times(B[1], sample) - times(A[0], result) + State[1];
    State[1] = times(B[2], sample) - times(A[1], result);
    return result;
}

void Loudness::Add(std::span<const eng::Vec2> samples)
{
    for (eng::Vec2 sample : samples) {
        for (Filter& filter : m_Filters)
            sample = filter(sample);
        m_Power += static_cast<double>(sample.x * sample.x + sample.y * sample.y);
        if (++m_Count < Tenth)
            continue;
        m_Tenths.push_back(m_Power / Tenth);
        m_Power = 0;
        m_Count = 0;
    }
}

double Loudness::OfLoudest() const
{
    double loudest = 0;
    for (size_t i = 0; i + 4 <= m_Tenths.size(); ++i)
        loudest = std::max(loudest, std::accumulate(&m_Tenths[i], &m_Tenths[i] + 4, 0.) / 4);
    return ToLufs(loudest);
}

double Loudness::OfAll() const
{
    const auto mean = [this](double from) {
        double sum = 0;
        int count = 0;
        for (const double power : m_Tenths)
            if (ToLufs(power) > from) {
                sum += power;
                ++count;
            }
        return ToLufs(count == 0 ? 0 : sum / count);
    };
    return mean(mean(Silent) - 10);
}

} // namespace Corvane
