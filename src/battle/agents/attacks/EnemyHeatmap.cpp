/*
 * Flattens the enemies to ground points and compares each with each, so the cost of a search grows
 * with the square of their number.
 */
#include "battle/agents/attacks/EnemyHeatmap.h"

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

void EnemyHeatmap::AddEnemy(Vec3 position)
{
    m_Enemies.push_back({position.x, position.z});
}

Vec3 EnemyHeatmap::FindBestTarget(float splashRadius) const
{
    Vec2 best(0);
    int most = 0;
    for (const Vec2 middle : m_Enemies) {
        Vec2 sum(0);
        int count = 0;
        for (const Vec2 enemy : m_Enemies)
            if (glm::distance(enemy, middle) <= splashRadius) {
                sum += enemy;
                ++count;
            }
        // Strictly more, so of equally large groups the first found wins.
        if (count > most) {
            best = sum / static_cast<float>(count);
            most = count;
        }
    }
    return {best.x, 0, best.y};
}

} // namespace Corvane
