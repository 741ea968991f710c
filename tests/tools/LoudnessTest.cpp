/*
 * Feeds sine waves to two meters, one for headphones and one for a phone, and compares what they
 * measure with known values to within 0.1.
 */
#include "designer/Loudness.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using namespace Corvane;

/// The standard gives the first value; the others follow from what it says of pitch and channels.
TEST(Loudness, IsThatOfTheStandard)
{
    struct Case {
        const char* Why;
        double Hertz;
        float Left, Right;
        double Whole, Phone;
    };
    // A tenth of the amplitude is 20 * log10(0.1) = -20, so -3.01 becomes -23.01. A second ear
    // doubles the energy, 10 * log10(2) = 3.01, which leads to 0.
    const Case cases[] = {
        {"a full wave in one ear", 997, 1, 0, -3.01, -3.01},
        {"two ears are 3 dB more", 997, 1, 1, 0, 0},
        {"a tenth of it is 20 dB less", 997, 0.1f, 0, -23.01, -23.01},
        {"phones lose what is deep", 100, 1, 0, -4.8, -53},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Two seconds at 48000 samples a second.
        std::vector<eng::Vec2> samples(96000);
        for (size_t i = 0; i < samples.size(); ++i) {
            const auto wave
                = static_cast<float>(std::sin(static_cast<double>(i) * c.Hertz * 2 * M_PI / 48000));
            samples[i] = {c.Left * wave, c.Right * wave};
        }
        Loudness whole(Loudness::Through::Headphones), phone(Loudness::Through::Phone);
        whole.Add(samples);
        phone.Add(samples);
        EXPECT_NEAR(whole.Median(), c.Whole, 0.1);
        // The tone is steady, so its loudest part is as loud as its median.
        EXPECT_NEAR(whole.Loudest(), c.Whole, 0.1);
        EXPECT_NEAR(phone.Median(), c.Phone, 0.1);
    }
}

} // namespace
