/*
 * Holds a texture's pixels in memory and tracks which rows were changed since. The constructor
 * insists that the buffer fills the size exactly, and the row arithmetic in write relies on that.
 */
#include "engine/render/Texture.h"

#include "engine/base/Error.h"

#include <algorithm>
#include <cstring>

namespace eng {

namespace {

size_t bytesPerPixel(Texture::Format format)
{
    return format == Texture::Format::Colours ? 4 : 1;
}

} // namespace

Texture::Texture(Int2 size, Format format, std::vector<uint8_t> pixels)
    : m_size(size)
    , m_format(format)
    , m_pixels(std::move(pixels))
{
    // A 2 by 3 texture in Colours needs 2 * 3 * 4 = 24 bytes.
    const size_t expected = static_cast<size_t>(size.x) * static_cast<size_t>(size.y) * bytesPerPixel(format);
    if (size.x <= 0 || size.y <= 0 || m_pixels.size() != expected)
        throw Error(ErrorKind::InvalidData, "a texture's pixels don't fill its size");
}

Texture::~Texture() = default;

void Texture::write(Int2 at, Int2 size, const uint8_t* pixels)
{
    if (at.x < 0 || at.y < 0 || at.x + size.x > m_size.x || at.y + size.y > m_size.y)
        throw Error(ErrorKind::Argument, "writing outside a texture");
    const size_t step = bytesPerPixel(m_format), row = static_cast<size_t>(size.x) * step;
    for (int y = 0; y < size.y; ++y) {
        const auto target = static_cast<size_t>((at.y + y) * m_size.x + at.x) * step;
        std::memcpy(m_pixels.data() + target, pixels + static_cast<size_t>(y) * row, row);
    }
    // Equal ends mean that no rows are waiting. Otherwise one range grows to span both, with the
    // rows between: {2, 4} and a write to rows 7 and 8 give {2, 9}.
    if (m_changedRows.x == m_changedRows.y)
        m_changedRows = {at.y, at.y + size.y};
    else
        m_changedRows = {std::min(m_changedRows.x, at.y), std::max(m_changedRows.y, at.y + size.y)};
}

} // namespace eng
