#include "engine/text/GlyphField.h"

namespace eng {

namespace {

/// How far an outline's corner may lie from the glyph's, in widths of the outline. Beyond it, for angles
/// below 47 degrees, the tip is cut off.
constexpr float LongestCorner = 2.5f;
constexpr float SharpestCurve = 0.97f; // cosine of the turn between two pieces that still counts as a curve

float cross(Vec2 a, Vec2 b)
{
    return a.x * b.y - a.y * b.x;
}

struct Piece {
    Vec2 start, along; // `along` ends where the next piece starts
};

/// Where two pieces meet at an angle.
struct Corner {
    Vec2 point, in, out; // the directions of the pieces before and after it
    Vec2 tip; // where the corner of an outline of width 1 lies, from the point
    bool pointsOutwards;
};

std::vector<Piece> piecesOf(const GlyphOutline& outline)
{
    std::vector<Piece> pieces;
    pieces.reserve(outline.points.size());
    uint32_t first = 0;
    for (const uint32_t end : outline.ends) {
        for (uint32_t i = first; i < end; ++i) {
            const Vec2 next = outline.points[i + 1 < end ? i + 1 : first];
            pieces.push_back({outline.points[i], next - outline.points[i]});
        }
        first = end;
    }
    return pieces;
}

std::vector<Corner> cornersOf(const GlyphOutline& outline)
{
    const std::vector<Piece> pieces = piecesOf(outline);
    float area = 0; // its sign tells on which side of the contours the ink lies
    for (const Piece& piece : pieces)
        area += cross(piece.start, piece.start + piece.along);

    std::vector<Corner> corners;
    uint32_t first = 0;
    for (const uint32_t end : outline.ends) {
        for (uint32_t i = first; i < end; ++i) {
            const Vec2 in = normalise(pieces[i > first ? i - 1 : end - 1].along),
                       out = normalise(pieces[i].along);
            const float likeness = glm::dot(in, out);
            if (likeness > SharpestCurve)
                continue;
            const float turn = cross(in, out);
            const Vec2 middle = normalise(in - out);
            const float length = std::min(std::sqrt(2 / (1 + std::max(likeness, -0.99f))), LongestCorner);
            corners.push_back({pieces[i].start, in, out, middle * length, turn * area > 0});
        }
        first = end;
    }
    return corners;
}

Int2 lowestPixel(Vec2 low)
{
    return glm::max(Int2(glm::floor(low)), Int2(0));
}
Int2 highestPixel(Vec2 high, Int2 size)
{
    return glm::min(Int2(glm::ceil(high)), size);
}

/// The distance of each pixel's centre to the contours; those further than `reach` keep some larger value.
std::vector<float> distances(const std::vector<Piece>& pieces, Int2 size, float reach)
{
    std::vector<float> squares(static_cast<size_t>(size.x) * static_cast<size_t>(size.y), 4 * reach * reach);
    for (const Piece& piece : pieces) {
        const Vec2 end = piece.start + piece.along;
        const Int2 low = lowestPixel(glm::min(piece.start, end) - reach);
        const Int2 high = highestPixel(glm::max(piece.start, end) + reach, size);
        const Vec2 share = piece.along / glm::dot(piece.along, piece.along);
        for (int y = low.y; y < high.y; ++y) {
            const float dy = static_cast<float>(y) + 0.5f - piece.start.y;
            float* const row = squares.data() + static_cast<ptrdiff_t>(y) * size.x;
            for (int x = low.x; x < high.x; ++x) {
                const float dx = static_cast<float>(x) + 0.5f - piece.start.x;
                const float nearest = std::min(std::max(dx * share.x + dy * share.y, 0.f), 1.f);
                const float restX = dx - nearest * piece.along.x, restY = dy - nearest * piece.along.y;
                row[x] = std::min(row[x], restX * restX + restY * restY);
            }
        }
    }
    for (float& square : squares)
        square = std::sqrt(square);
    return squares;
}

/// Beyond a corner, the distance is that to its pieces as if they went on: so lines of equal distance have
/// the corner too, where they would run round it.
void sharpen(const Corner& corner, Int2 size, float reach, const std::vector<int8_t>& turns,
    std::vector<float>& distances)
{
    const float length = glm::length(corner.tip), side = cross(corner.in, corner.out) > 0 ? -1.f : 1.f;
    const Vec2 ahead = corner.tip / (length * length);
    const Int2 low = lowestPixel(corner.point - reach * length);
    const Int2 high = highestPixel(corner.point + reach * length, size);
    for (int y = low.y; y < high.y; ++y) {
        for (int x = low.x; x < high.x; ++x) {
            const size_t at = static_cast<size_t>(y) * static_cast<size_t>(size.x) + static_cast<size_t>(x);
            const Vec2 offset = Vec2(x, y) + 0.5f - corner.point;
            const bool isBeyond = glm::dot(offset, corner.in) >= 0 && glm::dot(offset, corner.out) <= 0;
            if (!isBeyond || (turns[at] == 0) != corner.pointsOutwards)
                continue;
            const float distance = std::max(
                {side * cross(corner.in, offset), side * cross(corner.out, offset), glm::dot(offset, ahead)});
            distances[at] = std::min(distances[at], distance);
        }
    }
}

/// How often the contours run round each pixel's centre; 0 is outside.
std::vector<int8_t> windings(const std::vector<Piece>& pieces, Int2 size)
{
    std::vector<int8_t> turns(static_cast<size_t>(size.x) * static_cast<size_t>(size.y), 0);
    for (const Piece& piece : pieces) {
        const float startY = piece.start.y, endY = startY + piece.along.y;
        const int first = std::max(0, static_cast<int>(std::ceil(std::min(startY, endY) - 0.5f)));
        const int last = std::min(size.y, static_cast<int>(std::ceil(std::max(startY, endY) - 0.5f)));
        for (int y = first; y < last; ++y) {
            const float share = (static_cast<float>(y) + 0.5f - startY) / piece.along.y;
            const int x = static_cast<int>(std::ceil(piece.start.x + share * piece.along.x - 0.5f));
            if (x < size.x)
                turns[static_cast<size_t>(y * size.x + std::max(x, 0))] += piece.along.y > 0 ? 1 : -1;
        }
    }
    for (size_t i = 0; i < turns.size(); ++i) {
        if (i % static_cast<size_t>(size.x) != 0)
            turns[i] = static_cast<int8_t>(turns[i] + turns[i - 1]);
    }
    return turns;
}

} // namespace

void GlyphOutline::moveTo(Vec2 point)
{
    close();
    points.push_back(point);
}

void GlyphOutline::lineTo(Vec2 point)
{
    if (glm::distance(point, points.back()) > 0.001f)
        points.push_back(point);
}

void GlyphOutline::curveTo(Vec2 control, Vec2 end)
{
    const Vec2 start = points.back();
    curveTo((start + 2.f * control) / 3.f, (end + 2.f * control) / 3.f, end);
}

void GlyphOutline::curveTo(Vec2 control1, Vec2 control2, Vec2 end)
{
    const Vec2 start = points.back();
    const float bend
        = glm::distance(start, control1) + glm::distance(control1, control2) + glm::distance(control2, end);
    const int steps = 2 + static_cast<int>(std::sqrt(bend)); // strays less than a tenth of a pixel
    for (int i = 1; i <= steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps), rest = 1 - share;
        lineTo(start * (rest * rest * rest) + control1 * (3 * rest * rest * share)
            + control2 * (3 * rest * share * share) + end * (share * share * share));
    }
}

void GlyphOutline::close()
{
    const uint32_t first = ends.empty() ? 0 : ends.back();
    while (points.size() > first + 1 && glm::distance(points.back(), points[first]) <= 0.001f)
        points.pop_back();
    if (points.size() < first + 3)
        points.resize(first); // encloses nothing
    else
        ends.push_back(static_cast<uint32_t>(points.size()));
}

GlyphBounds GlyphOutline::bounds(float width) const
{
    GlyphBounds bounds{points.front(), points.front()};
    const auto include = [&](Vec2 point) {
        bounds.low = glm::min(bounds.low, point);
        bounds.high = glm::max(bounds.high, point);
    };
    for (const Vec2 point : points) {
        include(point - width);
        include(point + width);
    }
    for (const Corner& corner : cornersOf(*this)) {
        if (corner.pointsOutwards)
            include(corner.point + corner.tip * width);
    }
    return bounds;
}

std::vector<uint8_t> drawGlyphField(const GlyphOutline& outline, Int2 size, float reach)
{
    const std::vector<Piece> pieces = piecesOf(outline);
    const std::vector<int8_t> turns = windings(pieces, size);
    std::vector<float> field = distances(pieces, size, reach);
    for (const Corner& corner : cornersOf(outline))
        sharpen(corner, size, reach, turns, field);

    std::vector<uint8_t> pixels(field.size());
    for (size_t i = 0; i < pixels.size(); ++i) {
        const float inside = turns[i] != 0 ? field[i] : -field[i];
        pixels[i] = static_cast<uint8_t>(std::clamp(0.5f + inside / (2 * reach), 0.f, 1.f) * 255 + 0.5f);
    }
    return pixels;
}

} // namespace eng
