/*
 * Runs the registered measurements and prints each with its unit. `Register` objects fill one
 * list; `main` filters it by the words of the command line, and its exit code is a success only if
 * something ran and nothing failed.
 */
#include "Measure.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

std::vector<bench::Measurement>& allMeasurements()
{
    // Made by the first call, because static `Register` objects in several sources are constructed
    // in no fixed order among them.
    static std::vector<bench::Measurement> all;
    return all;
}

// One word that occurs anywhere in the name is enough. Word 0 is the program, so a count below 2
// means no filter.
bool isWanted(const char* name, int count, char** words)
{
    for (int i = 1; i < count; ++i) {
        if (std::strstr(name, words[i]))
            return true;
    }
    return count < 2;
}

} // namespace

bench::Register::Register(std::initializer_list<Measurement> measurements)
{
    allMeasurements().insert(allMeasurements().end(), measurements.begin(), measurements.end());
}

int main(int count, char** words)
{
    int failures = 0, measured = 0;
    for (const bench::Measurement& measurement : allMeasurements()) {
        if (!isWanted(measurement.name, count, words))
            continue;
        ++measured;
        try {
            const double value = measurement.run();
            // From 1000 on, `%.4g` would lose digits or use an exponent: 12346 would become
            // 1.235e+04.
            std::printf(
                value < 1000 ? "%s %.4g %s\n" : "%s %.0f %s\n", measurement.name, value, measurement.unit);
            std::fflush(stdout);
            // Caught just below, so a value over its limit counts as a failure like any other, and
            // the next measurements still run.
            if (value > measurement.most)
                throw std::runtime_error("may be " + std::to_string(measurement.most) + " at most");
        } catch (const std::exception& e) {
            std::fprintf(stderr, "%s: %s\n", measurement.name, e.what());
            ++failures;
        }
    }
    if (measured == 0)
        std::fprintf(stderr, "Nothing has such a name.\n");
    return failures == 0 && measured > 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}
