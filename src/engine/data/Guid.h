#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace eng {

/// A 128-bit id. In data it stands as one text.
class Guid {
public:
    Guid() = default; // empty: all zero
    static Guid random();
    /// Takes the long form (with hyphens, braces or neither) and the short one; none for anything else.
    static std::optional<Guid> parse(std::string_view text);
    static Guid fromBytes(const std::array<uint8_t, 16>& bytes);

    bool isEmpty() const { return *this == Guid(); }
    std::string toText() const; // 00112233-4455-6677-8899-aabbccddeeff
    std::string toShortText() const; // the bytes as 22 characters of URL-safe Base64
    void setText(std::string_view text); // throws for a wrong one; an empty text gives the empty id
    std::array<uint8_t, 16> bytes() const; // the first three groups with their lowest byte first
    uint32_t hash() const; // the four words of the bytes, joined by exclusive or

    auto operator<=>(const Guid&) const = default; // as their texts

private:
    std::array<uint8_t, 16> m_digits{}; // in the order of the text
};

} // namespace eng

template <> struct std::hash<eng::Guid> {
    size_t operator()(const eng::Guid& guid) const { return guid.hash(); }
};
