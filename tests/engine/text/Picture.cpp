#include "engine/text/Picture.h"

#include "engine/render/PaintList.h"
#include "engine/render/Texture.h"

#include <png.h>

#include <cstdlib>
#include <string>

using namespace eng;

namespace {

float cross(Vec2 a, Vec2 b)
{
    return a.x * b.y - a.y * b.x;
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

Picture::Picture(Int2 size, Colour ground)
    : m_size(size)
    , m_pixels(static_cast<size_t>(size.x) * static_cast<size_t>(size.y), ground)
{
}

void Picture::draw(const PaintList& list)
{
    for (const PaintCommand& command : list.commands) {
        for (uint32_t i = 0; i < command.indexCount; i += 3) {
            const uint32_t* const corners = &list.indices[command.firstIndex + i];
            const PaintVertex &a = list.vertices[corners[0]], &b = list.vertices[corners[1]],
                              &c = list.vertices[corners[2]];
            const Vec2 pa(a.position), ab = Vec2(b.position) - pa, ac = Vec2(c.position) - pa;
            const Int2 low(glm::floor(glm::min(pa, glm::min(pa + ab, pa + ac))));
            const Int2 high(glm::ceil(glm::max(pa, glm::max(pa + ab, pa + ac))));
            for (int y = std::max(low.y, 0); y < std::min(high.y, m_size.y); ++y) {
                for (int x = std::max(low.x, 0); x < std::min(high.x, m_size.x); ++x) {
                    const Vec2 offset = Vec2(x, y) + 0.5f - pa;
                    const float toB = cross(offset, ac) / cross(ab, ac),
                                toC = cross(ab, offset) / cross(ab, ac);
                    if (toB < 0 || toC <= 0 || toB + toC >= 1) // an edge belongs to one triangle only
                        continue;
                    const Vec2 uv = a.uv + (b.uv - a.uv) * toB + (c.uv - a.uv) * toC;
                    const Colour ink = unpack(a.colour);
                    const float alpha = ink.a * coverage(a, command.texture.get(), uv);
                    Colour& pixel = m_pixels[static_cast<size_t>(y * m_size.x + x)];
                    pixel = (pixel * (1 - alpha) + ink * alpha).withAlpha(1);
                }
            }
        }
    }
}

void Picture::fill(Rect area, Colour colour)
{
    for (int y = static_cast<int>(area.y); y < static_cast<int>(area.top()); ++y) {
        for (int x = static_cast<int>(area.x); x < static_cast<int>(area.right()); ++x)
            m_pixels[static_cast<size_t>(y * m_size.x + x)] = colour;
    }
}

Colour Picture::at(int x, int y) const
{
    return m_pixels[static_cast<size_t>(y * m_size.x + x)];
}

void Picture::show(const char* name) const
{
    const char* const folder = std::getenv("PICTURES");
    if (!folder)
        return;
    std::vector<uint8_t> bytes;
    for (int y = m_size.y - 1; y >= 0; --y) {
        for (int x = 0; x < m_size.x; ++x) {
            const Colour colour = at(x, y);
            for (const float share : {colour.r, colour.g, colour.b})
                bytes.push_back(static_cast<uint8_t>(share * 255 + 0.5f));
        }
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(m_size.x);
    image.height = static_cast<png_uint_32>(m_size.y);
    image.format = PNG_FORMAT_RGB;
    const std::string path = (std::filesystem::path(folder) / name).string() + ".png";
    png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr);
}
