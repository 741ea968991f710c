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

void describeVertices()
{
    const auto field = [](GLuint place, GLint count, GLenum type, bool isShare, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(
            place, count, type, isShare, sizeof(MeshVertex), reinterpret_cast<const void*>(offset));
    };
    field(0, 3, GL_FLOAT, false, offsetof(MeshVertex, position));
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
    if (!m_vertices.empty()) {
        const MeshVertex& last = m_vertices.back();
        const bool goesOn
            = last.normal == vertex.normal && last.joint == vertex.joint && last.colour == vertex.colour;
        vertex.facet = static_cast<uint16_t>(last.facet + (goesOn ? 0 : 1));
    }
    for (const Corner& corner : triangle) {
        vertex.position = corner.position;
        vertex.growth = pack<int16_t>(corner.growth, 8192);
        m_indices.push_back(addCorner(vertex));

        const bool isFirst = m_indices.size() == 1;
        const Vec3 low = isFirst ? corner.position : glm::min(m_bounds.low(), corner.position);
        const Vec3 high = isFirst ? corner.position : glm::max(m_bounds.high(), corner.position);
        m_bounds = {(low + high) / 2.f, (high - low) / 2.f};
    }
    m_isChanged = true;
}

/// The second half of a quad shares two corners with the first.
uint32_t Mesh::addCorner(const MeshVertex& vertex)
{
    const size_t first = m_vertices.size() > 4 ? m_vertices.size() - 4 : 0;
    for (size_t i = first; i < m_vertices.size(); ++i)
        if (std::memcmp(&vertex, &m_vertices[i], sizeof vertex) == 0)
            return static_cast<uint32_t>(i);
    m_vertices.push_back(vertex);
    return static_cast<uint32_t>(m_vertices.size() - 1);
}

void Mesh::clear()
{
    m_vertices.clear();
    m_indices.clear();
    m_bounds = {};
    m_isChanged = true;
}

void Mesh::bind() const
{
    const bool isNew = !m_array.exists();
    glBindVertexArray(m_array.name());
    if (!isNew && !m_isChanged)
        return;
    const auto fill = [](GLenum kind, CardObject& buffer, const auto& items) {
        glBindBuffer(kind, buffer.name());
        glBufferData(
            kind, static_cast<GLsizeiptr>(items.size() * sizeof items[0]), items.data(), GL_STATIC_DRAW);
    };
    fill(GL_ARRAY_BUFFER, m_vertexBuffer, m_vertices);
    fill(GL_ELEMENT_ARRAY_BUFFER, m_indexBuffer, m_indices);
    if (isNew)
        describeVertices();
    m_isChanged = false;
}

} // namespace eng
