#pragma once

#include "engine/render/MeshRenderer.h"

namespace Corvane {

/// A way over the ground, smooth through its points (x and z).
struct GroundPath {
    DESCRIBED(GroundPath)
    FIELD(std::vector<eng::Vec2>, Points);
    FIELD(float, Width) = 2.4f; // half of it
    FIELD(eng::Colour, Colour) = eng::rgb(0xEFDDA2);
    FIELD(float, Depth) = 0; // rivers lie lower

    void Smooth(); // before the first question
    float DistanceTo(eng::Vec2 place) const;

private:
    std::vector<eng::Vec2> m_Way;
};

/// A part of another colour: corn, moor.
struct GroundPatch {
    DESCRIBED(GroundPatch)
    FIELD(eng::Vec4, Area); // left, near, right, far
    FIELD(eng::Colour, Colour) = eng::rgb(0xF0C650);
    FIELD(float, Share) = 0.85f;
};

struct GroundHill {
    DESCRIBED(GroundHill)
    FIELD(eng::Vec2, Centre);
    FIELD(float, Top) = 9; // so far around the centre it has its full height
    FIELD(float, Foot) = 19;
    FIELD(float, Height) = 3.2f;
};

/// The facets on which a scene stands, in the colours of its land.
class FieldGround final : public eng::Component {
    DESCRIBED(FieldGround, eng::Component)
    FIELD(eng::Vec4, m_Area) = eng::Vec4(-22, -16, 22, 65); // left, near, right, far
    FIELD(float, m_Step) = 2.2f; // the size of a facet
    FIELD(eng::Colour, m_Light) = eng::rgb(0xC2D56C);
    FIELD(eng::Colour, m_Dark) = eng::rgb(0xA4C557);
    FIELD(std::vector<GroundPath>, m_Paths); // later ones lie over earlier ones
    FIELD(std::vector<GroundPatch>, m_Patches);
    FIELD(std::vector<GroundHill>, m_Hills);
    FIELD(float, m_SidesFrom) = 1000; // from there on the land rises to both sides
    FIELD(float, m_SideSlope) = 0.18f;
    FIELD(eng::Vec2, m_FarRange) = eng::Vec2(1000, 1001); // where the far colour begins, and is whole
    FIELD(eng::Vec2, m_FarEnd) = eng::Vec2(1000, 1001); // where it begins to pale, and is gone
    FIELD(eng::Colour, m_FarColour);

public:
    float HeightAt(eng::Vec2 place) const;
    /// Beside all paths, in units; at most 100.
    float DistanceToPaths(eng::Vec2 place) const;

private:
    void created() override;
    eng::Colour ColourAt(eng::Vec2 place, float chance) const;
};

} // namespace Corvane
