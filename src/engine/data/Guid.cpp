/*
 * Converts ids between long text, short Base64 text and bytes. m_digits keeps the order of the
 * long text, so parse and toText use it directly, while fromBytes, bytes, the short form and the
 * hash go through reordered.
 */
#include "engine/data/Guid.h"

#include "engine/base/Error.h"
#include "engine/data/Random.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <charconv>

namespace eng {

namespace {

constexpr std::string_view Form = "00000000-0000-0000-0000-000000000000";

/// Turns the order of the text into that of the bytes, and back.
std::array<uint8_t, 16> reordered(std::array<uint8_t, 16> bytes)
{
    // The first three groups turn round, the last eight bytes stay: 00 11 22 33 44 55 66 77
    // becomes 33 22 11 00 55 44 77 66.
    std::reverse(bytes.begin(), bytes.begin() + 4);
    std::reverse(bytes.begin() + 4, bytes.begin() + 6);
    std::reverse(bytes.begin() + 6, bytes.begin() + 8);
    return bytes;
}

} // namespace

Guid Guid::random()
{
    Guid guid;
    StrongRandom::fill(guid.m_digits);
    guid.m_digits[6] = (guid.m_digits[6] & 0x0F) | 0x40; // marks of a random id
    guid.m_digits[8] = (guid.m_digits[8] & 0x3F) | 0x80;
    return guid;
}

std::optional<Guid> Guid::parse(std::string_view text)
{
    if (text.size() == 22) {
        try {
            const Bytes decoded = fromBase64(text);
            std::array<uint8_t, 16> bytes{};
            if (decoded.size() != bytes.size())
                return {};
            std::copy(decoded.begin(), decoded.end(), bytes.begin());
            return fromBytes(bytes);
        } catch (const Error&) {
            return {};
        }
    }
    if (text.size() == Form.size() + 2 && text.front() == '{' && text.back() == '}')
        text = text.substr(1, Form.size());
    const bool hasHyphens = text.size() == Form.size();
    if (!hasHyphens && text.size() != 32)
        return {};
    Guid guid;
    size_t next = 0;
    for (uint8_t& byte : guid.m_digits) {
        // Form tells where a hyphen must stand, and `next` steps over it. Groups end on whole
        // bytes, so a look before each byte is enough.
        if (hasHyphens && Form[next] == '-' && text[next++] != '-')
            return {};
        const char* digits = text.data() + next;
        // Both characters must be used up, so "4G" fails though from_chars reads the 4.
        if (std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2)
            return {};
        next += 2;
    }
    return guid;
}

Guid Guid::fromBytes(const std::array<uint8_t, 16>& bytes)
{
    Guid guid;
    guid.m_digits = reordered(bytes);
    return guid;
}

std::string Guid::toText() const
{
    std::string text = toHex(m_digits);
    // Each place counts the hyphens already put in, so the order matters: 13 is 12 digits and one
    // hyphen.
    for (const size_t hyphen : {8, 13, 18, 23})
        text.insert(hyphen, 1, '-');
    return text;
}

std::string Guid::toShortText() const
{
    return toBase64(bytes(), Base64::UrlSafe);
}

void Guid::setText(std::string_view text)
{
    const std::optional<Guid> guid = text.empty() ? Guid() : parse(text);
    // The id changes only after this check, so a throw leaves the old one.
    if (!guid)
        throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" is no id");
    *this = *guid;
}

std::array<uint8_t, 16> Guid::bytes() const
{
    return reordered(m_digits);
}

uint32_t Guid::hash() const
{
    const std::array<uint8_t, 16> all = bytes();
    uint32_t hash = 0;
    for (size_t i = 0; i < all.size(); ++i)
        hash ^= static_cast<uint32_t>(all[i]) << (i % 4 * 8);
    return hash;
}

} // namespace eng
