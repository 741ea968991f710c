/*
 * Gathers triangles into two indexed vertex lists, one with colours and normals and one with bare
 * places, and hands them to OpenGL. Each added triangle goes into both lists and widens the
 * bounds. Nothing touches the card until a list is bound; binding uploads that list whole if it
 * has grown since the last time, so triangles may still be added after drawing. Binding needs a
 * current OpenGL context.
 */
#include "engine/render/Mesh.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <cstring>

namespace eng {

namespace {

template <class Integer> std::array<Integer, 3> pack(Vec3 v, float one)
{
    return {cut<Integer>(std::round(v.x * one)), cut<Integer>(std::round(v.y * one)),
        cut<Integer>(std::round(v.z * one))};
}

// OpenGL notes these fields in the bound vertex array, together with the buffer bound to
// GL_ARRAY_BUFFER, so both must be bound before this is called.
void describeVertices()
{
    const auto field = [](GLuint place, GLint count, GLenum type, bool isShare, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(
            place, count, type, isShare, sizeof(MeshVertex), reinterpret_cast<const void*>(offset));
    };
    field(0, 3, GL_FLOAT, false, offsetof(MeshVertex, position));
    // Not normalised: a shader receives 8192 for one unit and has to divide by it.
    field(1, 3, GL_SHORT, false, offsetof(MeshVertex, growth));
    field(2, 3, GL_BYTE, true, offsetof(MeshVertex, normal));
    field(3, 4, GL_UNSIGNED_BYTE, true, offsetof(MeshVertex, colour)); // with the glow
    const auto number = [](GLuint place, GLenum type, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribIPointer(place, 1, type, sizeof(MeshVertex), reinterpret_cast<const void*>(offset));
    };
    number(4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, joint));
    number(5, GL_UNSIGNED_SHORT, offsetof(MeshVertex, facet));
}

} // namespace

void Mesh::add(const std::array<Corner, 3>& triangle, const Paint& paint)
{
    const Vec3 normal = normalise(
        glm::cross(triangle[1].position - triangle[0].position, triangle[2].position - triangle[0].position));
    MeshVertex vertex{.normal = pack<int8_t>(normal, 127),
        .joint = paint.joint,
        .colour = pack<uint8_t>(Vec3(paint.colour.r, paint.colour.g, paint.colour.b), 255),
        .glow = cut<uint8_t>(paint.glow * 255)};
    // Compares packed values with the triangle added just before. The halves of a quad with normal
    // {0, 127, 0} both get facet 3, say; a side with {127, 0, 0} then begins facet 4.
    if (!m_facets.vertices.empty()) {
        const MeshVertex& last = m_facets.vertices.back();
        const bool goesOn
            = last.normal == vertex.normal && last.joint == vertex.joint && last.colour == vertex.colour;
        vertex.facet = static_cast<uint16_t>(last.facet + (goesOn ? 0 : 1));
    }
    for (const Corner& corner : triangle) {
        vertex.position = corner.position;
        vertex.growth = pack<int16_t>(corner.growth, 8192);
        m_facets.add(vertex, 4); // the second half of a quad shares two corners with the first
        // Normal and colour stay zero here, or corners of neighbouring facets would differ and
        // couldn't be shared.
        m_hull.add(
            {.position = vertex.position, .growth = vertex.growth, .facet = paint.part, .joint = paint.joint},
            64);

        // The first corner replaces the default box, which would otherwise pull the origin into
        // the bounds. They are kept as centre and half size: 1 to 5 becomes 3 and 2.
        const bool isFirst = m_facets.indices.size() == 1;
        const Vec3 low = isFirst ? corner.position : glm::min(m_bounds.low(), corner.position);
        const Vec3 high = isFirst ? corner.position : glm::max(m_bounds.high(), corner.position);
        m_bounds = {(low + high) / 2.f, (high - low) / 2.f};
    }
}

/// Takes an equal vertex among the last ones, if there is any. Those of the same facet lie side by side.
void Mesh::Buffers::add(const MeshVertex& vertex, size_t window)
{
    // With 100 vertices and a window of 64, the search goes back to vertex 36 at most, and stops
    // sooner where another facet begins.
    const size_t first = vertices.size() > window ? vertices.size() - window : 0;
    size_t place = vertices.size();
    while (place > first && vertices[place - 1].facet == vertex.facet)
        if (std::memcmp(&vertex, &vertices[--place], sizeof vertex) == 0) {
            indices.push_back(static_cast<uint32_t>(place));
            return;
        }
    indices.push_back(static_cast<uint32_t>(vertices.size()));
    vertices.push_back(vertex);
}

int Mesh::bind(Form form) const
{
    const Buffers& buffers = form == Form::Facets ? m_facets : m_hull;
    buffers.bind();
    return static_cast<int>(buffers.indices.size());
}

void Mesh::Buffers::bind() const
{
    const bool isNew = !array.exists();
    glBindVertexArray(array.name());
    // Each added corner appends an index even when it reuses a vertex, so this count alone shows
    // whether anything is new.
    if (!isNew && uploaded == indices.size())
        return;
    const auto fill = [](GLenum kind, CardObject& buffer, const auto& items) {
        glBindBuffer(kind, buffer.name());
        glBufferData(
            kind, static_cast<GLsizeiptr>(items.size() * sizeof items[0]), items.data(), GL_STATIC_DRAW);
    };
    fill(GL_ARRAY_BUFFER, vertexBuffer, vertices);
    fill(GL_ELEMENT_ARRAY_BUFFER, indexBuffer, indices);
    if (isNew)
        describeVertices();
    uploaded = indices.size();
}

} // namespace eng
