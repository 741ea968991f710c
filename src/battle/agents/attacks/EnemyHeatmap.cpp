#include "battle/agents/attacks/EnemyHeatmap.h"

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

void EnemyHeatmap::AddEnemy(Vec3 position, float weight)
{
    m_Enemies.push_back({{position.x, position.z}, weight});
}

EnemyHeatmap::Group EnemyHeatmap::GetGroup(Vec2 middle, float radius) const
{
    Group group;
    for (const Enemy& enemy : m_Enemies) {
        if (glm::distance(enemy.Place, middle) > radius)
            continue;
        group.WeightedPlaces += enemy.Place * enemy.Weight;
        group.Weight += enemy.Weight;
    }
    return group;
}

std::optional<Vec3> EnemyHeatmap::FindBestTarget(float splashRadius, const Reach& reach) const
{
    Group best;
    for (const Enemy& enemy : m_Enemies) {
        const float distance = glm::distance(enemy.Place, {reach.From.x, reach.From.z});
        if (distance < reach.Min || distance > reach.Max)
            continue;
        const Group group = GetGroup(enemy.Place, splashRadius);
        if (group.Weight > best.Weight)
            best = group;
    }
    if (best.Weight <= 0)
        return {};
    const Vec2 middle = best.WeightedPlaces / best.Weight;
    return Vec3(middle.x, 0, middle.y);
}

float EnemyHeatmap::GetDensityAt(Vec3 position, float splashRadius) const
{
    return GetGroup({position.x, position.z}, splashRadius).Weight;
}

} // namespace Corvane
