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
    EnemySpacing()
    {
        m_Bodies.reserve(256);
        m_Discs.reserve(256);
    }
    void Update(std::span<const eng::Handle<EnemyBase>> enemies, float time);

private:
    struct Body {
        eng::Handle<EnemyBase> Enemy;
        eng::Vec2 Push{0};
    };
    /// What players see of it, from above.
    struct Disc {
        float Left; // its edge
        eng::Vec2 Place;
        float Radius;
        size_t Body;
        bool Flies;
        bool IsSecond; // as every other one
        eng::Vec2 Push{0};
    };
    void FindPushes(std::span<const eng::Handle<EnemyBase>> enemies);
    static void PushApart(Disc& one, Disc& other);

    std::vector<Body> m_Bodies;
    std::vector<Disc> m_Discs; // from left to right
    unsigned m_Frame = 0;
};

} // namespace Corvane
