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
    uint16_t facet = 0; // the same number for all corners of a facet; in a hull, of a part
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
        uint16_t part = 0; // the solid that the triangle belongs to
    };
    enum class Form {
        Facets, // with colours and normals
        Hull, // only the places, for shadows and ink: neighbouring facets share their corners
    };

    /// Seen from its front, a triangle's corners run clockwise.
    void add(const std::array<Corner, 3>& triangle, const Paint& paint);
    void add(Vec3 a, Vec3 b, Vec3 c, Colour colour) { add({Corner{a}, Corner{b}, Corner{c}}, Paint{colour}); }

    const std::vector<MeshVertex>& vertices() const { return m_facets.vertices; }
    bool isEmpty() const { return m_facets.indices.empty(); }
    const Box& bounds() const { return m_bounds; } // all corners, as they were added

    /// Binds its buffers, which are uploaded first if need be, and answers the number of indices.
    int bind(Form form) const;

private:
    struct Buffers {
        std::vector<MeshVertex> vertices;
        std::vector<uint32_t> indices;
        mutable size_t uploaded = 0; // indices that are on the card
        mutable CardObject array{CardObject::Kind::VertexArray}, vertexBuffer{CardObject::Kind::Buffer},
            indexBuffer{CardObject::Kind::Buffer};

        void add(const MeshVertex& vertex, size_t window);
        void bind() const;
    };

    Buffers m_facets, m_hull;
    Box m_bounds;
};

} // namespace eng
