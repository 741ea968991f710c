#pragma once

#include "engine/base/Values.h"

#include <optional>
#include <vector>

namespace Corvane {

/// How crowded the field is. Attacks on an area may look here for the spot where they hit the most.
class EnemyHeatmap {
public:
    void AddEnemy(eng::Vec3 position, float weight);

    struct Reach {
        eng::Vec3 From{0};
        float Min = 0, Max = std::numeric_limits<float>::infinity();
    };
    /// The middle of the heaviest group that an effect of that radius covers; none without enemies in reach.
    std::optional<eng::Vec3> FindBestTarget(float splashRadius, const Reach& reach) const;
    float GetDensityAt(eng::Vec3 position, float splashRadius) const; // the weight of those around it

private:
    struct Group {
        eng::Vec2 WeightedPlaces{0};
        float Weight = 0;
    };
    Group GetGroup(eng::Vec2 middle, float radius) const;

    struct Enemy {
        eng::Vec2 Place; // seen from above
        float Weight;
    };
    std::vector<Enemy> m_Enemies;
};

} // namespace Corvane
