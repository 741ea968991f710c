#pragma once

#include "battle/agents/units/SpawnPointData.h"
#include "engine/objects/Component.h"

namespace Corvane {

/// A place for a hero on the wall.
class SupportUnitPosition final : public eng::Component {
    DESCRIBED(SupportUnitPosition, eng::Component)
public:
    FIELD(eng::Vec2, TargetingAngle) { -95, 95 }; // degrees

    SpawnPointData GetSpawnPointData() const
    {
        return {object().position(), object().rotation(), TargetingAngle};
    }
};

} // namespace Corvane
