#pragma once

#include "engine/base/Maths.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

/// Lower edges belong to it, upper ones don't.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Vec2 centre() const { return {x + width / 2, y + height / 2}; }
    Vec2 size() const { return {width, height}; }
    float right() const { return x + width; }
    float top() const { return y + height; }
    bool contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

/// An axis-aligned box in the world.
struct Box {
    Vec3 centre{0}, extents{0}; // extents: half the size

    Vec3 low() const { return centre - extents; }
    Vec3 high() const { return centre + extents; }
    bool operator==(const Box&) const = default;
};

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    bool operator==(const Colour&) const = default;
    Colour withAlpha(float alpha) const { return {r, g, b, alpha}; }
    std::string toText() const; // #RRGGBBAA
    /// #RGB, #RRGGBB, #RRGGBBAA; none for anything else.
    static std::optional<Colour> parse(std::string_view text);
    void setText(std::string_view text); // also a name from the palette; throws for anything else
    static void setPalette(Colour (*find)(std::string_view name)) { s_palette = find; }

private:
    static inline Colour (*s_palette)(std::string_view name) = nullptr;
};

/// 0xFFC53A, as designers write it.
constexpr Colour rgb(uint32_t bits)
{
    return {static_cast<float>(bits >> 16 & 255) / 255, static_cast<float>(bits >> 8 & 255) / 255,
        static_cast<float>(bits & 255) / 255, 1};
}

Colour operator*(Colour a, Colour b);
Colour operator*(Colour a, float factor); // alpha too
Colour operator+(Colour a, Colour b);
Colour operator-(Colour a, Colour b);

/// Layers are numbers, 0 to 31. The game names them once, in that order, for its data.
void setLayerNames(std::vector<std::string> names);
int layerNamed(std::string_view name); // takes numbers too; throws for unknown names

struct LayerMask {
    uint32_t bits = 0;

    static constexpr LayerMask all() { return {~0u}; }
    static constexpr LayerMask of(int layer) { return {1u << (layer & 31)}; }
    bool contains(int layer) const { return bits >> (layer & 31) & 1; }
    bool operator==(const LayerMask&) const = default;

    // How data holds it: all layers are -1.
    int64_t toInteger() const { return static_cast<int32_t>(bits); }
    void setInteger(int64_t number) { bits = static_cast<uint32_t>(number); }
};

struct Ray {
    Vec3 origin{0}, direction{0, 0, 1};

    Vec3 at(float distance) const { return origin + direction * distance; }
    /// Where it meets the horizontal plane y = height; none when parallel or behind.
    std::optional<Vec3> atHeight(float height) const;
};

} // namespace eng
