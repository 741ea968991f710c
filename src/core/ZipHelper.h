#pragma once

#include <string>
#include <string_view>

namespace Corvane {

/// Packs a text into a short one of plain characters: UTF-16, gzip, Base64. Saved modules are kept so.
struct ZipHelper {
    static std::string Compress(std::string_view text);
    static std::string Decompress(std::string_view packed); // throws for what isn't packed so
};

} // namespace Corvane
