#include "engine/text/SoftwarePainter.h"

#include "engine/render/PaintList.h"
#include "engine/render/Texture.h"

using namespace eng;

namespace {

float cross(Vec2 a, Vec2 b)
{
    return a.x * b.y - a.y * b.x;
}

/// The pixels of a triangle, each with its texture place; an edge that two triangles share belongs to one.
template <class Call> void forEachPixel(const PaintVertex* const (&corners)[3], Int2 size, Call&& call)
{
    const Vec2 start(corners[0]->position);
    const Vec2 one = Vec2(corners[1]->position) - start, other = Vec2(corners[2]->position) - start;
    const Int2 low(glm::floor(glm::min(start, glm::min(start + one, start + other))));
    const Int2 high(glm::ceil(glm::max(start, glm::max(start + one, start + other))));
    for (int y = std::max(low.y, 0); y < std::min(high.y, size.y); ++y) {
        for (int x = std::max(low.x, 0); x < std::min(high.x, size.x); ++x) {
            const Vec2 offset = Vec2(x, y) + 0.5f - start;
            const float toOne = cross(offset, other) / cross(one, other);
            const float toOther = cross(one, offset) / cross(one, other);
            if (toOne >= 0 && toOther > 0 && toOne + toOther < 1)
                call(Int2(x, size.y - 1 - y),
                    corners[0]->uv + (corners[1]->uv - corners[0]->uv) * toOne
                        + (corners[2]->uv - corners[0]->uv) * toOther);
        }
    }
}

Colour unpack(uint32_t colour)
{
    const auto share = [&](int shift) { return static_cast<float>(colour >> shift & 0xFF) / 255; };
    return {share(0), share(8), share(16), share(24)};
}

float sample(const Texture& texture, Vec2 uv)
{
    const Vec2 at = uv * Vec2(texture.size()) - 0.5f;
    const Int2 low(glm::floor(at));
    const Vec2 share = at - Vec2(low);
    const auto pixel = [&](int x, int y) {
        x = std::clamp(x, 0, texture.size().x - 1);
        y = std::clamp(y, 0, texture.size().y - 1);
        return static_cast<float>(texture.pixels()[static_cast<size_t>(y * texture.size().x + x)]) / 255;
    };
    return mix(mix(pixel(low.x, low.y), pixel(low.x + 1, low.y), share.x),
        mix(pixel(low.x, low.y + 1), pixel(low.x + 1, low.y + 1), share.x), share.y);
}

float coverage(const PaintVertex& vertex, const Texture* texture, Vec2 uv)
{
    if (vertex.kind != PaintKind::Glyph)
        return 1;
    return std::clamp((sample(*texture, uv) - vertex.detail.x) / vertex.detail.y + 0.5f, 0.f, 1.f);
}

} // namespace

Picture paintInSoftware(const PaintList& list, Int2 size)
{
    std::vector<Colour> pixels(static_cast<size_t>(size.x * size.y), Colour{0, 0, 0, 1});
    for (const PaintCommand& command : list.commands) {
        for (uint32_t i = command.firstIndex; i < command.firstIndex + command.indexCount; i += 3) {
            const PaintVertex* const corners[] = {&list.vertices[list.indices[i]],
                &list.vertices[list.indices[i + 1]], &list.vertices[list.indices[i + 2]]};
            const Colour ink = unpack(corners[0]->colour);
            forEachPixel(corners, size, [&](Int2 at, Vec2 uv) {
                const float alpha = ink.a * coverage(*corners[0], command.texture.get(), uv);
                Colour& pixel = pixels[static_cast<size_t>(at.y * size.x + at.x)];
                pixel = (pixel * (1 - alpha) + ink * alpha).withAlpha(1);
            });
        }
    }
    Picture picture{size, {}};
    for (const Colour& pixel : pixels) {
        for (const float share : {pixel.r, pixel.g, pixel.b, pixel.a})
            picture.pixels.push_back(static_cast<uint8_t>(share * 255 + 0.5f));
    }
    return picture;
}
