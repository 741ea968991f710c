#pragma once

#include "battle/effects/BattleEffects.h"
#include "engine/objects/Component.h"

namespace Corvane {

/// What the wall suffers at that share of its health: fire, rubble.
struct WallStage {
    DESCRIBED(WallStage)
    FIELD(float, Value) = 0.5f;
    FIELD(eng::Handle<eng::Object>, Go);
};

/// Lets players see how the wall stands: it breaks stage by stage, and is whole again when it's mended.
class WallStages final : public eng::Component {
    DESCRIBED(WallStages, eng::Component)
    FIELD(std::vector<WallStage>, m_WallStages); // in the order in which they break

public:
    void Reset(); // whole
    void OnUpdate(float time, float healthShare, const BattleEffects& effects);
    int GetBrokenCount() const { return static_cast<int>(m_Broken); }

private:
    size_t m_Broken = 0;
    float m_Rest = 0; // seconds before the next one may break
};

} // namespace Corvane
