#pragma once

#include <chrono>
#include <initializer_list>
#include <limits>

namespace bench {

/// One number that `./test speed` prints as `name value unit`. `run` prepares what it needs and measures it.
struct Measurement {
    const char* name;
    const char* unit;
    double (*run)();
    double most = std::numeric_limits<double>::infinity(); // more than that is a failure
};

/// Stands in the source that measures: `const bench::Register All{{"battle_run_s", "s", RunSeconds}};`
struct Register {
    Register(std::initializer_list<Measurement> measurements);
};

/// How long the call takes, in seconds, or in the unit that is named: `timeOf<std::micro>(...)`.
template <class Unit = std::ratio<1>, class Call> double timeOf(Call&& call)
{
    const auto start = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double, Unit>(std::chrono::steady_clock::now() - start).count();
}

} // namespace bench
