/*
 * Writes bytes as Base64 or hex and reads Base64 back. The writer takes one of two alphabets and
 * pads only the standard one. The reader looks letters up in a table built at compile time, which
 * knows both alphabets, so it needs no word on which was used and takes texts without padding.
 */
#include "engine/base/Error.h"
#include "engine/data/Text.h"

#include <array>

namespace eng {

namespace {

constexpr std::string_view StandardLetters
    = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view UrlSafeLetters
    = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
constexpr uint8_t NoDigit = 64;

constexpr std::array<uint8_t, 256> Values = [] {
    std::array<uint8_t, 256> values{};
    values.fill(NoDigit);
    for (const std::string_view letters : {StandardLetters, UrlSafeLetters})
        for (size_t i = 0; i < letters.size(); ++i)
            values[static_cast<uint8_t>(letters[i])] = static_cast<uint8_t>(i);
    return values;
}();

} // namespace

std::string toBase64(ByteView bytes, Base64 alphabet)
{
    const std::string_view letters = alphabet == Base64::Standard ? StandardLetters : UrlSafeLetters;
    // Six bits a letter, rounded up: 4 bytes need (16 + 2) / 3 = 6 letters.
    std::string text((bytes.size() * 4 + 2) / 3, '\0');
    for (size_t i = 0; i < text.size(); ++i) {
        const size_t bit = i * 6, first = bit / 8; // its six bits may reach into the next byte
        const int next = first + 1 < bytes.size() ? bytes[first + 1] : 0;
        // Letter 1 starts at bit 6, so the shift is 4: two bits of byte 0, then four of byte 1.
        text[i] = letters[(bytes[first] << 8 | next) >> (10 - bit % 8) & 63];
    }
    if (alphabet == Base64::Standard)
        text.resize((bytes.size() + 2) / 3 * 4, '=');
    return text;
}

Bytes fromBase64(std::string_view text)
{
    Bytes bytes;
    bytes.reserve(text.size() * 3 / 4);
    uint32_t group = 0;
    size_t count = 0, signs = 0;
    for (const char c : text) {
        const uint8_t value = Values[static_cast<uint8_t>(c)];
        // After the first "=" a letter ends up here too and throws.
        if (value == NoDigit || signs > 0) {
            if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
                continue;
            if (c != '=' || ++signs > 2)
                throw Error(ErrorKind::InvalidData, "no Base64 text");
            continue;
        }
        group = group << 6 | value;
        // The four letters of a group leave 6, 4, 2 and 0 bits over, so only the first completes
        // no byte.
        if (const size_t left = ++count * 6 % 8; left < 6) // this letter fills a byte
            bytes.push_back(static_cast<uint8_t>(group >> left));
    }
    // A single letter left over has too few bits for a byte. Padding may be absent, but if present
    // it must complete the group of four.
    if (count % 4 == 1 || (signs > 0 && (count + signs) % 4 > 0))
        throw Error(ErrorKind::InvalidData, "a Base64 text was cut off");
    return bytes;
}

std::string toHex(ByteView bytes)
{
    constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const uint8_t byte : bytes) {
        text += Digits[byte >> 4];
        text += Digits[byte & 15];
    }
    return text;
}

} // namespace eng
