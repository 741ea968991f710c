#include "engine/base/Error.h"
#include "engine/data/Text.h"

#include <array>

namespace eng {

namespace {

constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
constexpr uint8_t NoDigit = 64;

constexpr std::array<uint8_t, 256> Values = [] {
    std::array<uint8_t, 256> values{};
    values.fill(NoDigit);
    for (size_t i = 0; i < Letters.size(); ++i)
        values[static_cast<uint8_t>(Letters[i])] = static_cast<uint8_t>(i);
    values['+'] = values['-'] = 62;
    values['/'] = values['_'] = 63;
    return values;
}();

} // namespace

std::string toBase64(ByteView bytes, Base64 alphabet)
{
    const auto letter = [&](uint32_t value) {
        return value < Letters.size() ? Letters[value]
                                      : (alphabet == Base64::Standard ? "+/" : "-_")[value - 62];
    };
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t k = 0; k < 3; ++k)
            group = group << 8 | (k < count ? bytes[i + k] : 0);
        for (size_t k = 0; k <= count; ++k)
            text += letter(group >> (18 - 6 * k) & 63);
        if (alphabet == Base64::Standard)
            text.append(3 - count, '=');
    }
    return text;
}

Bytes fromBase64(std::string_view text)
{
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    size_t count = 0, signs = 0;
    for (const char c : text) {
        if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
            continue;
        const uint8_t value = Values[static_cast<uint8_t>(c)];
        if (c == '=' ? ++signs > 2 : value == NoDigit || signs > 0)
            throw Error(ErrorKind::InvalidData, "no Base64 text");
        if (c == '=')
            continue;
        group = group << 6 | value;
        if (++count % 4 > 0)
            continue;
        for (const int shift : {16, 8, 0})
            bytes.push_back(static_cast<uint8_t>(group >> shift));
    }
    const size_t rest = count % 4;
    if (rest == 1 || (signs > 0 && (count + signs) % 4 > 0))
        throw Error(ErrorKind::InvalidData, "a Base64 text was cut off");
    if (rest >= 2)
        bytes.push_back(static_cast<uint8_t>(group >> (rest == 2 ? 4 : 10)));
    if (rest == 3)
        bytes.push_back(static_cast<uint8_t>(group >> 2));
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
