#pragma once

#include "engine/render/SolidVisual.h"

namespace eng {

/// Shows a mesh that code has made, such as the ground.
class MeshRenderer final : public SolidVisual {
    DESCRIBED(MeshRenderer, SolidVisual)
public:
    void setMesh(std::shared_ptr<const Mesh> mesh) { m_mesh = std::move(mesh); }

    const Mesh* mesh() const override { return m_mesh.get(); }
    Box bounds() const override { return m_mesh ? m_mesh->bounds() : Box(); }
    std::span<const Mat4> joints() const override
    {
        static const Mat4 itself(1);
        return {&itself, 1};
    }

private:
    std::shared_ptr<const Mesh> m_mesh;
};

} // namespace eng
