#pragma once

#include "engine/data/Format.h"

namespace Corvane {

/// "1.50 KB". Exactly 1024 of a unit stay in it.
inline std::string SizeText(size_t bytes)
{
    constexpr const char* Units[] = {"B", "KB", "MB", "GB", "N/A size"};
    auto size = static_cast<double>(bytes);
    size_t unit = 0;
    for (; size > 1024 && unit + 1 < std::size(Units); ++unit)
        size /= 1024;
    return eng::format("{0:0.00} {1}", size, Units[unit]);
}

} // namespace Corvane
