#include "battle/agents/attacks/EnemyHeatmap.h"

namespace Corvane {

using eng::Vec2;
using eng::Vec3;

namespace {

/// Sums of 2 * half + 1 neighbours each, cut at the ends.
void SumNeighbours(const float* from, float* to, int count, int stride, int half)
{
    float sum = 0;
    for (int i = 0; i < std::min(half, count); ++i)
        sum += from[i * stride];
    for (int i = 0; i < count; ++i) {
        if (i + half < count)
            sum += from[(i + half) * stride];
        if (i - half - 1 >= 0)
            sum -= from[(i - half - 1) * stride];
        to[i] = sum;
    }
}

} // namespace

void EnemyHeatmap::Initialize(const eng::Rect& fieldRect, float cellSize)
{
    m_Origin = {fieldRect.x, fieldRect.y};
    m_CellSize = cellSize;
    m_Width = std::max(eng::cut<int>(std::ceil(fieldRect.width / cellSize)), 1);
    m_Height = std::max(eng::cut<int>(std::ceil(fieldRect.height / cellSize)), 1);
    const auto cells = static_cast<size_t>(m_Width * m_Height);
    m_Density.assign(cells, 0);
    m_Convolved.assign(cells, 0);
    m_Column.assign(static_cast<size_t>(m_Height), 0);
    m_Enemies.clear();
    m_Enemies.reserve(1024);
}

void EnemyHeatmap::Clear()
{
    std::fill(m_Density.begin(), m_Density.end(), 0.f);
    m_Enemies.clear();
}

void EnemyHeatmap::AddEnemy(float x, float z, float weight)
{
    const Vec2 place(x, z), cell = (place - m_Origin) / m_CellSize;
    const int cellX = eng::cut<int>(cell.x), cellZ = eng::cut<int>(cell.y);
    if (cellX >= 0 && cellX < m_Width && cellZ >= 0 && cellZ < m_Height)
        m_Density[static_cast<size_t>(cellZ * m_Width + cellX)] += weight;
    m_Enemies.push_back({place, weight});
}

int EnemyHeatmap::KernelHalf(float splashRadius) const
{
    return std::max(eng::cut<int>(std::ceil(splashRadius / m_CellSize)), 1);
}

void EnemyHeatmap::Convolve(int kernelHalf)
{
    for (int z = 0; z < m_Height; ++z)
        SumNeighbours(&m_Density[static_cast<size_t>(z * m_Width)],
            &m_Convolved[static_cast<size_t>(z * m_Width)], m_Width, 1, kernelHalf);
    for (int x = 0; x < m_Width; ++x) {
        SumNeighbours(&m_Convolved[static_cast<size_t>(x)], m_Column.data(), m_Height, m_Width, kernelHalf);
        for (int z = 0; z < m_Height; ++z)
            m_Convolved[static_cast<size_t>(z * m_Width + x)] = m_Column[static_cast<size_t>(z)];
    }
}

Vec2 EnemyHeatmap::CellToWorld(int x, int z) const
{
    return m_Origin + (Vec2(x, z) + 0.5f) * m_CellSize;
}

template <class Test> std::optional<Vec2> EnemyHeatmap::FindBestCell(float splashRadius, const Test& test)
{
    if (m_Enemies.empty())
        return {};
    Convolve(KernelHalf(splashRadius));
    std::optional<Vec2> best;
    float bestValue = 0;
    for (int z = 0; z < m_Height; ++z) {
        for (int x = 0; x < m_Width; ++x) {
            const float value = m_Convolved[static_cast<size_t>(z * m_Width + x)];
            if (value > bestValue && test(CellToWorld(x, z))) {
                bestValue = value;
                best = CellToWorld(x, z);
            }
        }
    }
    return best;
}

std::optional<Vec3> EnemyHeatmap::FindBestTarget(float splashRadius, float groundY)
{
    const std::optional<Vec2> cell = FindBestCell(splashRadius, [](Vec2) { return true; });
    return cell ? std::optional(RefineToCentroid(*cell, splashRadius, groundY)) : std::nullopt;
}

std::optional<Vec3> EnemyHeatmap::FindBestTargetInRange(
    Vec3 origin, float minRange, float maxRange, float splashRadius, float groundY)
{
    const std::optional<Vec2> cell = FindBestCell(splashRadius, [&](Vec2 centre) {
        const float distance = glm::distance(centre, Vec2(origin.x, origin.z));
        return distance >= minRange && distance <= maxRange;
    });
    return cell ? std::optional(RefineToCentroid(*cell, splashRadius, groundY)) : std::nullopt;
}

/// To the middle of the enemies that the effect would reach.
Vec3 EnemyHeatmap::RefineToCentroid(Vec2 cell, float splashRadius, float groundY) const
{
    Vec2 sum(0);
    float weight = 0;
    for (const Enemy& enemy : m_Enemies) {
        if (glm::distance(enemy.Place, cell) > splashRadius)
            continue;
        sum += enemy.Place * enemy.Weight;
        weight += enemy.Weight;
    }
    const Vec2 middle = weight > 0 ? sum / weight : cell;
    return {middle.x, groundY, middle.y};
}

float EnemyHeatmap::GetDensityAt(float x, float z, float splashRadius) const
{
    const int half = KernelHalf(splashRadius);
    const Vec2 cell = (Vec2(x, z) - m_Origin) / m_CellSize;
    const int cellX = eng::cut<int>(cell.x), cellZ = eng::cut<int>(cell.y);
    float sum = 0;
    for (int row = std::max(0, cellZ - half); row <= std::min(m_Height - 1, cellZ + half); ++row)
        for (int column = std::max(0, cellX - half); column <= std::min(m_Width - 1, cellX + half); ++column)
            sum += m_Density[static_cast<size_t>(row * m_Width + column)];
    return sum;
}

} // namespace Corvane
