#pragma once

#include "engine/base/Values.h"

#include <optional>
#include <vector>

namespace Corvane {

/// How crowded the field is. Attacks on an area look here for the spot where they hit the most.
class EnemyHeatmap {
public:
    void Initialize(const eng::Rect& fieldRect, float cellSize); // the rectangle's y is the world's z
    void Clear();
    void AddEnemy(float x, float z, float weight);

    /// The densest spot for an effect of that radius; none on an empty field.
    std::optional<eng::Vec3> FindBestTarget(float splashRadius, float groundY);
    /// The same, but the spot lies so far from `origin`.
    std::optional<eng::Vec3> FindBestTargetInRange(
        eng::Vec3 origin, float minRange, float maxRange, float splashRadius, float groundY);
    float GetDensityAt(float x, float z, float splashRadius) const;

private:
    struct Enemy {
        eng::Vec2 Place;
        float Weight;
    };
    int KernelHalf(float splashRadius) const;
    void Convolve(int kernelHalf);
    eng::Vec2 CellToWorld(int x, int z) const;
    eng::Vec3 RefineToCentroid(eng::Vec2 cell, float splashRadius, float groundY) const;
    template <class Test> std::optional<eng::Vec2> FindBestCell(float splashRadius, const Test& test);

    eng::Vec2 m_Origin{0};
    float m_CellSize = 1;
    int m_Width = 0, m_Height = 0;
    std::vector<float> m_Density, m_Convolved, m_Column;
    std::vector<Enemy> m_Enemies;
};

} // namespace Corvane
