#pragma once

#include "engine/data/Bytes.h"

#include <compare>

namespace eng {

// Texts are UTF-8. What isn't valid becomes U+FFFD on every way.
std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view text);
Bytes toUtf16Bytes(std::string_view text); // lowest byte first, no mark
std::string fromUtf16Bytes(ByteView bytes);

void appendUtf8(std::string& text, char32_t code);
/// Cuts the first character off; the text must not be empty.
char32_t takeCharacter(std::string_view& text);

size_t utf16Length(std::string_view text);
/// Order by 16-bit units, which differs from that of UTF-8 for rare characters.
std::strong_ordering compareUtf16(std::string_view a, std::string_view b);

std::string_view trimmed(std::string_view text); // without blanks and line ends around it

bool equalIgnoringAsciiCase(std::string_view a, std::string_view b);
bool equalIgnoringCase(std::string_view a, std::string_view b); // in all alphabets

enum class Base64 { Standard, UrlSafe }; // URL-safe: "-" and "_", and no "=" at the end
std::string toBase64(ByteView bytes, Base64 alphabet = Base64::Standard);
/// Takes both alphabets; "=" may be left out. Throws "invalid data" for anything else.
Bytes fromBase64(std::string_view text);

std::string toHex(ByteView bytes); // lower case

} // namespace eng
