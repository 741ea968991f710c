/*
 * Copies small pictures into one shared list, in world units, so that neighbours can be drawn
 * together. add() takes parts in drawing order and appends either the part itself or a run of
 * m_list to `drawn`. Those runs point at m_list, so the merger must stay in place, and uncleared,
 * until they are drawn.
 */
#include "engine/ui/PictureMerger.h"

#include <algorithm>

namespace eng {

namespace {

constexpr size_t MostVertices = 200; // of a picture that is cheaper to copy than to draw by itself

} // namespace

void PictureMerger::clear()
{
    if (!m_list.vertices.empty())
        m_list.clear();
}

bool PictureMerger::canJoin(const PaintPart& part) const
{
    const Mat4& matrix = part.matrix;
    // Lengths are later scaled by a single number, so both axes must agree: 2 and 2.001 pass, 2
    // and 2.1 don't. Clips and materials rule a picture out because copied commands carry neither.
    const float width = glm::length(Vec3(matrix[0])), height = glm::length(Vec3(matrix[1]));
    return !part.clip && !part.camera && part.list->vertices.size() <= MostVertices
        && std::abs(width - height) <= 0.001f * width
        && std::none_of(part.list->commands.begin(), part.list->commands.end(),
            [](const PaintCommand& command) { return command.clip || command.material; });
}

void PictureMerger::add(const PaintPart& part, std::vector<PaintPart>& drawn)
{
    if (!canJoin(part))
        return drawn.push_back(part);
    // A part that was passed on by itself ends the run too, which keeps the order of drawing.
    if (drawn.empty() || drawn.back().list != &m_list || drawn.back().order != part.order) {
        // An empty command keeps what follows from joining the run before.
        m_list.commands.push_back({{}, {}, {}, static_cast<uint32_t>(m_list.indices.size()), 0});
        PaintPart run;
        run.list = &m_list;
        run.firstCommand = static_cast<uint32_t>(m_list.commands.size() - 1);
        run.order = part.order;
        drawn.push_back(run);
    }
    const size_t end = std::min<size_t>(part.endCommand, part.list->commands.size());
    for (size_t i = part.firstCommand; i < end; ++i)
        if (part.list->commands[i].indexCount > 0)
            copyVertices(part, part.list->commands[i]);
    drawn.back().endCommand = static_cast<uint32_t>(m_list.commands.size());
}

void PictureMerger::copyVertices(const PaintPart& part, const PaintCommand& command)
{
    const PaintList& list = *part.list;
    const auto first = list.indices.begin() + command.firstIndex, end = first + command.indexCount;
    const auto [lowest, highest] = std::minmax_element(first, end);
    // Indices 40, 41 and 42 become 0, 1 and 2, to match the cut-out vertices.
    const uint32_t offset = *lowest;
    m_triangles.clear();
    for (auto index = first; index != end; ++index)
        m_triangles.push_back(*index - offset);
    m_vertices.assign(list.vertices.begin() + offset, list.vertices.begin() + *highest + 1);

    // The shader measures in the units of the positions, which are now the world's.
    const float scale = glm::length(Vec3(part.matrix[0]));
    // No index is negative, so the first block always looks up its style.
    float knownStyle = -1, style = 0; // corners of one block share it
    for (PaintVertex& vertex : m_vertices) {
        vertex.position = Vec3(part.matrix * Vec4(vertex.position, 1));
        const float alpha = static_cast<float>(vertex.colour >> 24) * part.alpha;
        vertex.colour = (vertex.colour & 0xFFFFFF) | static_cast<uint32_t>(alpha + 0.5f) << 24;
        if (vertex.kind == PaintKind::Glyph)
            vertex.detail.y /= scale;
        if (vertex.kind != PaintKind::Block)
            continue;
        vertex.uv *= scale;
        if (vertex.detail.w != knownStyle) {
            knownStyle = vertex.detail.w;
            style = static_cast<float>(styleOf(list, static_cast<size_t>(knownStyle), scale));
        }
        // At scale 2 a half size of 50 and a radius of 10 become 100 and 20. The old style index
        // counts in the source list, so it is replaced by one of m_list.
        vertex.detail = Vec4(Vec3(vertex.detail) * scale, style);
    }
    m_list.add(m_vertices, m_triangles, command.texture, {}, {});
}

uint32_t PictureMerger::styleOf(const PaintList& list, size_t index, float scale)
{
    // Works on a copy, as the source picture still needs its own measures.
    BlockStyle style = list.styles[index];
    for (float* measure : {&style.outline, &style.edge, &style.ring, &style.lip, &style.shadow})
        *measure *= scale;
    return m_list.style(style);
}

} // namespace eng
