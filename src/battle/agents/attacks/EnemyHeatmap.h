#pragma once

#include "engine/base/Values.h"

#include <vector>

namespace Corvane {

/// Where the enemies stand closest together: whoever aims there hits the most.
class EnemyHeatmap {
public:
    explicit EnemyHeatmap(size_t room) { m_Enemies.reserve(room); }
    void Clear() { m_Enemies.clear(); }
    void AddEnemy(eng::Vec3 position);

    /// The middle of the largest group that an effect of that radius covers. Needs an enemy.
    eng::Vec3 FindBestTarget(float splashRadius) const;

private:
    std::vector<eng::Vec2> m_Enemies; // seen from above
};

} // namespace Corvane
