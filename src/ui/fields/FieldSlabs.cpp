/*
 * Lays the floor as a single mesh when the component is created. The loop hands one place after
 * another to AddSlab, which chooses the colour, has LightAt say how much to warm it, and adds a
 * slightly tilted block. One generator with a fixed seed runs through all slabs, so the number and
 * order of draws in AddSlab decide how each later slab looks.
 */
#include "engine/data/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Solid.h"

namespace Corvane {

/// A floor of stone slabs in rows, some sunk and some missing: worn ones where everybody walks, and warm ones
/// round the lights. The same on every run.
class FieldSlabs final : public eng::Component {
    DESCRIBED(FieldSlabs, eng::Component)
    FIELD(eng::Vec4, m_Area) = eng::Vec4(-15, -14, 15, 56); // left, near, right, far
    FIELD(float, m_Size) = 3; // of a slab
    FIELD(float, m_WornTo) = 3.3f; // units to both sides of the middle; further ones are worn by chance
    FIELD(eng::Colour, m_WornLight) = eng::rgb(0xCFB196);
    FIELD(eng::Colour, m_WornDark) = eng::rgb(0xC4A38C);
    FIELD(eng::Colour, m_Light) = eng::rgb(0x6E86AE);
    FIELD(eng::Colour, m_Dark) = eng::rgb(0x6780A8);
    FIELD(eng::Colour, m_EdgeColour) = eng::rgb(0x2C2450); // behind the pillars
    FIELD(float, m_EdgeFrom) = 9.2f;
    FIELD(std::vector<eng::Vec2>, m_Lights); // x and z
    FIELD(eng::Colour, m_LightColour) = eng::rgb(0xFFC06B);
    FIELD(float, m_LightRadius) = 6.2f;

    void created() override
    {
        eng::Generator random(23);
        auto mesh = std::make_shared<eng::Mesh>();
        const int rows = static_cast<int>((m_Area.w - m_Area.y) / m_Size);
        const int columns = static_cast<int>((m_Area.z - m_Area.x) / m_Size);
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                // Every second row is shifted by half a slab, as in a brick wall: with the default
                // area, even rows have centres from -15 to 12 and odd ones from -13.5 to 13.5.
                const float shift = row % 2 ? 0.5f : 0.f;
                AddSlab(*mesh, random,
                    {m_Area.x + (static_cast<float>(column) + shift) * m_Size,
                        m_Area.y + static_cast<float>(row) * m_Size});
            }
        auto& renderer = object().getOrAdd<eng::MeshRenderer>();
        renderer.setMesh(std::move(mesh));
        renderer.setOutline(0);
    }

    void AddSlab(eng::Mesh& mesh, eng::Generator& random, eng::Vec2 place) const
    {
        constexpr float Gap = 0.1f, Height = 0.6f, Missing = 0.035f, AlsoWorn = 0.28f;
        const float chance = random.range(0.f, 1.f), side = std::abs(place.x);
        // The same chance decides on wear and on gaps. In the strip from 3.3 to 4.7 a value low
        // enough for a gap is also low enough for wear, so with these defaults gaps begin only at
        // 4.7.
        const bool isWorn = side < m_WornTo || (side < m_WornTo + 1.4f && chance < AlsoWorn);
        const float shade = random.range(0.f, 1.f);
        eng::Colour colour
            = isWorn ? eng::mix(m_WornLight, m_WornDark, shade) : eng::mix(m_Light, m_Dark, shade);
        if (side > m_EdgeFrom)
            colour = eng::mix(colour, m_EdgeColour, 0.55f);
        colour = eng::mix(colour, m_LightColour, LightAt(place) * 0.8f) * random.range(0.94f, 1.04f);
        // Half the height lower, so that the top lies around 0, give or take 0.07.
        const eng::Vec3 centre(place.x, random.range(-0.07f, 0.07f) - Height / 2, place.y);
        const eng::Quat tilt(glm::radians(
            eng::Vec3(random.range(-0.8f, 0.8f), random.range(-1.f, 1.f), random.range(-0.8f, 0.8f))));
        // Only after the last draw: a gap uses up as many random numbers as a slab, and those
        // after it don't change.
        if (chance < Missing && !isWorn)
            return;
        eng::Solid slab;
        slab.size = {m_Size - Gap, Height, m_Size - Gap};
        slab.taper = eng::Vec2(0.975f);
        for (const auto& [a, b, c] : slab.triangles(0))
            mesh.add(centre + tilt * a, centre + tilt * b, centre + tilt * c, colour.withAlpha(1));
    }

    // From 1 at a light down to 0 at its radius; the nearest light counts and they don't add up.
    // At 3.1 units of 6.2 it is 0.5, which AddSlab turns into 40 % of the light's colour. Without
    // lights it is 0.
    float LightAt(eng::Vec2 place) const
    {
        float most = 0;
        for (const eng::Vec2 light : m_Lights)
            most = std::max(most, 1 - glm::distance(light, place) / m_LightRadius);
        return most;
    }
};

} // namespace Corvane
