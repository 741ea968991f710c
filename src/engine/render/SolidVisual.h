#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Visual.h"

#include <span>

namespace eng {

/// A body of flat facets that stands in the light of the sun.
class SolidVisual : public Visual {
    DESCRIBED(SolidVisual, Visual)
    FIELD(float, m_outline, storedAs("outline")) = 1;

public:
    /// How wide its ink outline is: 1 is common, 0 none.
    float outline() const { return m_outline; }
    void setOutline(float outline) { m_outline = outline; }

    virtual const Mesh* mesh() const = 0;
    /// Where the joints of the mesh are in the object; one for a mesh without any.
    virtual std::span<const Mat4> joints() const = 0;
    virtual Box bounds() const = 0; // in the object, about
    virtual bool isOutlined() const { return m_outline > 0; }

    static std::span<SolidVisual* const> running();

protected:
    const char* commonShader() const override { return "model"; }
    void enabled() override;
    void disabled() override;

private:
    size_t m_place = 0; // in the list of running ones
};

} // namespace eng
