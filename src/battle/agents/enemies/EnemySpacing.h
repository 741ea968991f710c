#pragma once

#include "engine/base/Values.h"
#include "engine/objects/Handle.h"

#include <span>
#include <vector>

namespace Corvane {

class EnemyBase;

/// Enemies who stand in one place are seen beside each other. Only what players see of them moves: shots,
/// traps and the wall find them where they are, so a crowd stays as strong as it is.
class EnemySpacing {
public:
    EnemySpacing() { m_Bodies.reserve(256); }
    void Update(std::span<const eng::Handle<EnemyBase>> enemies, float time);

private:
    struct Body {
        eng::Handle<EnemyBase> Enemy;
        eng::Vec2 Place; // where it is seen, from above
        float Radius;
        bool Flies;
        bool IsSecond; // as every other one
        eng::Vec2 Push{0};
    };
    void FindPushes(std::span<const eng::Handle<EnemyBase>> enemies);
    static void PushApart(Body& one, Body& other);

    std::vector<Body> m_Bodies;
    unsigned m_Frame = 0;
};

} // namespace Corvane
