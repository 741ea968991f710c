#include "engine/objects/Scene.h"

namespace Corvane {

/// A world with a light of its own, as long as it is there: below the ground, or the small one far off the
/// battlefield that the screen after a battle has behind it.
class ResultStage final : public eng::Component {
    DESCRIBED(ResultStage, eng::Component)
    FIELD(eng::Colour, m_Ambient);
    FIELD(eng::Colour, m_Shadow);
    eng::Colour m_OldAmbient, m_OldShadow;

    void enabled() override
    {
        eng::Scene& scene = *object().scene();
        m_OldAmbient = std::exchange(scene.ambient, m_Ambient);
        m_OldShadow = std::exchange(scene.shadow, m_Shadow);
    }
    void disabled() override
    {
        if (eng::Scene* scene = object().scene()) {
            scene->ambient = m_OldAmbient;
            scene->shadow = m_OldShadow;
        }
    }
};

} // namespace Corvane
