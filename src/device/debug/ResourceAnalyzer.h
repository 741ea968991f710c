#pragma once

#include <cstdint>
#include <string>

namespace Corvane {

/// Tells developers what fills the memory: in all, by kind, and asset by asset, the largest first.
class ResourceAnalyzer {
public:
    static std::string Analyze(); // writes the report below the player's folder and answers the file's name
    static std::string CreateLog();
    static std::string GetSize(int64_t sizeInBytes); // 1025 is "1.00 KB"
};

} // namespace Corvane
