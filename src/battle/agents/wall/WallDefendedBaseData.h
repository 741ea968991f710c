#pragma once

#include "core/ui/AnimationHandler.h"
#include "engine/collision/Collider.h"
#include "engine/render/SolidVisual.h"

namespace Corvane {

/// One step on the wall's way to ruin.
struct WallStage {
    DESCRIBED(WallStage)
    FIELD(float, Value) = 1; // it breaks when so much of the wall's health is left, or less
    FIELD(eng::AssetRef<eng::Clip>, Clip); // how; shown at its start the stage looks whole again
    FIELD(std::vector<eng::Handle<eng::SolidVisual>>, Renderers); // that flash when the wall is hit
};

/// The body of a wall, as the template of its skin has it.
class WallDefendedBaseData final : public eng::Component {
    DESCRIBED(WallDefendedBaseData, eng::Component)
public:
    FIELD(eng::Handle<AnimationHandler>, m_WallStagesAnimationHandler);
    FIELD(eng::Handle<eng::Object>, m_EnemyDestinationCollider); // how far enemies come
    FIELD(eng::Handle<eng::Object>, m_WallWeaponDummy); // where its own weapons stand
    FIELD(std::vector<WallStage>, m_WallStages); // the first one is the whole wall, and never breaks
    FIELD(std::vector<eng::Handle<eng::Collider>>, m_Hits); // where shots hit it
};

} // namespace Corvane
