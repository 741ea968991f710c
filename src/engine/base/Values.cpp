/*
 * Reads colours and layer numbers from text, writes colours back, calculates with colours and
 * finds where a ray meets a height. Names only work once the palette function and the layer list,
 * both kept in static storage, have been set. Unknown text makes setText and layerNamed throw,
 * while parse and atHeight answer with an empty optional.
 */
#include "engine/base/Values.h"

#include "engine/base/Error.h"

#include <charconv>
#include <cstdio>

namespace eng {

std::string Colour::toText() const
{
    const auto byte
        = [](float share) { return static_cast<unsigned>(nearest(std::clamp(share, 0.f, 1.f) * 255)); };
    // Room for #, eight digits and the closing zero.
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", byte(r), byte(g), byte(b), byte(a));
    return text;
}

std::optional<Colour> Colour::parse(std::string_view text)
{
    if (text.empty() || text[0] != '#')
        return {};
    text.remove_prefix(1);
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    // Digits that overflow 32 bits or anything left over after them refuse the whole text.
    if (error != std::errc() || end != text.data() + text.size())
        return {};
    // Each digit is a share of 15: #F80 gives 1, 8/15 and 0.
    if (text.size() == 3)
        return Colour{(bits >> 8) / 15.f, (bits >> 4 & 15) / 15.f, (bits & 15) / 15.f, 1};
    // Six digits get full alpha: FFC53A becomes FFC53AFF.
    if (text.size() == 6)
        bits = bits << 8 | 255;
    else if (text.size() != 8)
        return {};
    return Colour{
        (bits >> 24) / 255.f, (bits >> 16 & 255) / 255.f, (bits >> 8 & 255) / 255.f, (bits & 255) / 255.f};
}

void Colour::setText(std::string_view text)
{
    // Without a palette, names go to parse, which refuses them for lacking the #.
    const bool isName = s_palette && !text.empty() && text[0] != '#';
    const std::optional<Colour> colour = isName ? s_palette(text) : parse(text);
    if (!colour)
        throw Error(
            ErrorKind::InvalidData, "\"" + std::string(text) + "\" is no colour like #FFC53A or #FFC53AFF");
    *this = *colour;
}

Colour operator*(Colour a, Colour b)
{
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

Colour operator*(Colour a, float factor)
{
    return {a.r * factor, a.g * factor, a.b * factor, a.a * factor};
}

Colour operator+(Colour a, Colour b)
{
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}

Colour operator-(Colour a, Colour b)
{
    return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}

namespace {

std::vector<std::string>& layerNames()
{
    static std::vector<std::string> names;
    return names;
}

}

void setLayerNames(std::vector<std::string> names)
{
    layerNames() = std::move(names);
}

int layerNamed(std::string_view name)
{
    // Names go first, so a layer named "3" wins over the number 3.
    const auto& names = layerNames();
    const auto found = std::find(names.begin(), names.end(), name);
    if (found != names.end())
        return static_cast<int>(found - names.begin());
    // Stays -1 for empty text, which is then refused; "12a" is too, as reading stops before its
    // end.
    int layer = -1;
    const char* const end = name.data() + name.size();
    if (std::from_chars(name.data(), end, layer).ptr != end || layer < 0 || layer > 31)
        throw Error(ErrorKind::InvalidData, "unknown layer \"" + std::string(name) + "\"");
    return layer;
}

std::optional<Vec3> Ray::atHeight(float height) const
{
    if (std::abs(direction.y) < 0.000001f)
        return {};
    // From height 10 with direction.y -0.5, height 0 is reached at distance 20.
    const float distance = (height - origin.y) / direction.y;
    if (distance < 0)
        return {};
    return at(distance);
}

} // namespace eng
