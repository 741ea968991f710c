/*
 * Evaluates curves and gradients at chosen times and compares the results with values worked out
 * by hand. The curves are tried between their keys, outside them under the wrap modes, and with
 * weighted tangents.
 */
#include "engine/data/Gradient.h"

#include "engine/data/Curve.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

using namespace eng;

TEST(Curve, RunsThroughItsKeysAndWraps)
{
    Curve curve = Curve::linear(1, 10, 3, 20);
    EXPECT_FLOAT_EQ(curve.at(2), 15);
    EXPECT_EQ(curve.at(0), 10);
    EXPECT_EQ(curve.at(9), 20);
    curve.preWrapMode = CurveWrap::PingPong;
    curve.postWrapMode = CurveWrap::Loop;
    // The keys span 1 to 3. Before them the curve is mirrored, so 0.5 reads as 1.5 and -1.5 as
    // 2.5; after them it repeats, so 5.5 reads as 1.5.
    EXPECT_FLOAT_EQ(curve.at(0.5f), 12.5f);
    EXPECT_FLOAT_EQ(curve.at(-1.5f), 17.5f);
    EXPECT_FLOAT_EQ(curve.at(5.5f), 12.5f);
    EXPECT_EQ(Curve().at(1), 0);
    EXPECT_FLOAT_EQ(Curve::easeInOut(0, 0, 1, 1).at(0.25f), 0.15625f); // 3t^2 - 2t^3

    Curve step = Curve::linear(0, 1, 1, 2);
    // An infinite tangent makes a step: the first value holds right up to the next key.
    step.keys[0].outTangent = std::numeric_limits<float>::infinity();
    EXPECT_EQ(step.at(0.99f), 1);
    EXPECT_EQ(step.at(1), 2);
}

TEST(Curve, BendsByWeights)
{
    Curve curve = Curve::easeInOut(0, 0, 2, 1);
    curve.keys[0].weightedMode = WeightedMode::Out;
    curve.keys[1].weightedMode = WeightedMode::In;
    curve.keys[0].outWeight = 0.9f;
    curve.keys[1].inWeight = 0.9f;
    // Half-way along the curve, both time and value are in the middle; a quarter of the way, time is
    // 3*(9/16)*(1/4)*0.9 + 3*(3/4)*(1/16)*0.1 + 1/64 = 0.40938 and the value 3*(3/4)/16 + 1/64 = 0.15625.
    EXPECT_NEAR(curve.at(1), 0.5f, 1e-5f);
    EXPECT_NEAR(curve.at(2 * 0.409375f), 0.15625f, 1e-4f);
}

TEST(Gradient, MixesColoursAndOpacityApart)
{
    Gradient gradient;
    EXPECT_EQ(gradient.at(0.3f), Colour());
    gradient.colours.resize(2);
    gradient.colours[0].colour = {1, 0, 0, 1};
    gradient.colours[1].time = 0.5f;
    gradient.colours[1].colour = {0, 0, 1, 1};
    gradient.alphas.resize(2);
    gradient.alphas[1].time = 1;
    gradient.alphas[1].alpha = 0;
    // A quarter is half-way between the colours at 0 and 0.5, but only a quarter of the way
    // between the opacities at 0 and 1, hence 0.75. The opacity inside the colour keys doesn't
    // count.
    EXPECT_EQ(gradient.at(0.25f), (Colour{0.5f, 0, 0.5f, 0.75f}));
    EXPECT_EQ(gradient.at(2), (Colour{0, 0, 1, 0}));
}

} // namespace
