#pragma once

#include <gtest/gtest.h>

#include <cstdint>
#include <string>
#include <vector>

namespace harness {

/// What one process of a long test does.
struct Tries {
    uint32_t seed; // of the first one; the others may take those that follow
    int count;
};

/// A long test with chance in it. Its first line tells how to repeat what it did.
class LongTest : public testing::TestWithParam<Tries> {
protected:
    void SetUp() override;
};

/// "seed=7" and "tries=10000" hold for all long tests of this run. False for other words. Before GoogleTest
/// is initialised.
bool takeWish(const std::string& word);
/// The same for all of this run; drawn from the clock unless somebody has wished for one.
uint32_t firstSeed();

/// So many tries, unless somebody has wished for another number, in processes of their own.
std::vector<Tries> tries(int count, int inOneProcess);
std::string seedOf(const testing::TestParamInfo<Tries>& test);

} // namespace harness

/// Runs a test for all its tries, side by side.
#define RUN_TRIES(Test, count, inOneProcess)                                                                 \
    INSTANTIATE_TEST_SUITE_P(                                                                                \
        Seed, Test, testing::ValuesIn(harness::tries(count, inOneProcess)), harness::seedOf)
