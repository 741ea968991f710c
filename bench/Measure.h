#pragma once

#include <initializer_list>

namespace bench {

/// One number that `./test speed` prints as `name value unit`. `run` prepares what it needs and measures it.
struct Measurement {
    const char* name;
    const char* unit;
    double (*run)();
};

/// Stands in the source that measures: `const bench::Register all{{"battle-frame", "ms", measureFrame}};`
struct Register {
    Register(std::initializer_list<Measurement> measurements);
};

} // namespace bench
