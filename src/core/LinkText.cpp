/*
 * Escapes a text byte by byte: ASCII letters, digits and "-._~" stay, any other byte becomes '%'
 * and two hex digits. "é" in UTF-8, the bytes C3 A9, gives "%C3%A9".
 */
#include "core/LinkText.h"

namespace Corvane {

std::string ToLinkText(std::string_view text)
{
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string safe;
    for (const char letter : text) {
        const auto byte = static_cast<unsigned char>(letter);
        if (byte < 128
            && (std::isalnum(byte) || std::string_view("-._~").find(letter) != std::string_view::npos))
            safe += letter;
        else
            safe += {'%', Digits[byte >> 4], Digits[byte & 15]};
    }
    return safe;
}

} // namespace Corvane
