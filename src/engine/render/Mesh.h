#pragma once

#include "engine/base/Values.h"
#include "engine/render/CardObject.h"

#include <array>
#include <vector>

namespace eng {

/// A corner of a flat facet, which may have many triangles. Different facets share no corners.
struct MeshVertex {
    Vec3 position{0};
    std::array<int16_t, 3> growth{}; // where the corner moves as the outline grows, in 1/8192
    uint16_t facet = 0; // the same number for all corners of a facet
    std::array<int8_t, 3> normal{}; // 127: one
    uint8_t joint = 0;
    std::array<uint8_t, 3> colour{};
    uint8_t glow = 0; // how much of the colour doesn't depend on light
};

/// Flat facets as the graphics card takes them.
class Mesh {
public:
    struct Corner {
        Vec3 position{0};
        Vec3 growth{0}; // how far it moves outwards for an outline one unit wide
    };
    struct Paint {
        Colour colour;
        float glow = 0;
        uint8_t joint = 0;
    };

    /// Seen from its front, a triangle's corners run clockwise.
    void add(const std::array<Corner, 3>& triangle, const Paint& paint);
    void add(Vec3 a, Vec3 b, Vec3 c, Colour colour) { add({Corner{a}, Corner{b}, Corner{c}}, Paint{colour}); }
    void clear();

    const std::vector<MeshVertex>& vertices() const { return m_vertices; }
    const std::vector<uint32_t>& indices() const { return m_indices; }
    const Box& bounds() const { return m_bounds; } // all corners, as they were added

    /// Binds its buffers, which are uploaded first if need be.
    void bind() const;

private:
    uint32_t addCorner(const MeshVertex& vertex);

    std::vector<MeshVertex> m_vertices;
    std::vector<uint32_t> m_indices;
    Box m_bounds;
    mutable bool m_isChanged = true;
    mutable CardObject m_array{CardObject::Kind::VertexArray}, m_vertexBuffer{CardObject::Kind::Buffer},
        m_indexBuffer{CardObject::Kind::Buffer};
};

} // namespace eng
