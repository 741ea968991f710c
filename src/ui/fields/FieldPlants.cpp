/*
 * Makes up to m_Count child objects of one model when the component is created, each with a random
 * place, turn and size. Distances to paths and heights come from m_Ground, whose paths must be
 * smooth by then to be counted.
 */
#include "engine/data/Random.h"
#include "engine/render/ModelRenderer.h"
#include "ui/fields/FieldGround.h"

namespace Corvane {

/// Grass and corn, scattered over a part of the ground: the same on every run.
class FieldPlants final : public eng::Component {
    DESCRIBED(FieldPlants, eng::Component)
    FIELD(eng::Handle<FieldGround>, m_Ground);
    FIELD(eng::AssetRef<eng::Model>, m_Model);
    FIELD(eng::Vec4, m_Area); // left, near, right, far
    FIELD(int, m_Count) = 40;
    FIELD(float, m_FromPaths) = 0.8f; // so far beside them
    FIELD(eng::Vec2, m_Scale) = eng::Vec2(0.8f, 1.3f);

    void created() override
    {
        // The count is part of the seed, so another count gives a wholly different scatter.
        eng::Generator random(static_cast<uint32_t>(m_Count) + 11);
        for (int i = 0; i < m_Count; ++i) {
            const eng::Vec2 place(random.range(m_Area.x, m_Area.z), random.range(m_Area.y, m_Area.w));
            const float yaw = random.range(0.f, 360.f), scale = random.range(m_Scale.x, m_Scale.y);
            // Skipped, not drawn again, so fewer than m_Count may stand. All draws come before
            // this, so a moved path leaves the other plants where they are.
            if (m_Ground->DistanceToPaths(place) < m_FromPaths)
                continue;
            eng::Object& plant = eng::create("Plant", &object());
            plant.setLocalPosition({place.x, m_Ground->HeightAt(place), place.y});
            plant.setLocalAngles({0, yaw, 0});
            plant.setLocalScale(eng::Vec3(scale));
            auto& renderer = plant.add<eng::ModelRenderer>();
            renderer.setModel(m_Model);
            renderer.setOutline(0);
        }
    }
};

} // namespace Corvane
