#include "engine/objects/Scene.h"
#include "engine/render/MainLight.h"

namespace Corvane {

/// A small world far off the battlefield, which the screen after a battle has behind it. It brings its own
/// cameras and its own light: the sun of the battlefield is off meanwhile.
class ResultStage final : public eng::Component {
    DESCRIBED(ResultStage, eng::Component)
    FIELD(eng::Colour, m_Ambient);
    FIELD(eng::Colour, m_Shadow);

    std::vector<eng::Handle<eng::MainLight>> m_OtherLights;
    eng::Colour m_OldAmbient, m_OldShadow;

    void enabled() override
    {
        eng::Scene& scene = *object().scene();
        m_OldAmbient = std::exchange(scene.ambient, m_Ambient);
        m_OldShadow = std::exchange(scene.shadow, m_Shadow);
        std::vector<eng::MainLight*> lights;
        for (const eng::Object* root : scene.roots())
            if (root != &object())
                root->below(lights);
        m_OtherLights.assign(lights.begin(), lights.end());
        SwitchOthers(false);
    }
    void disabled() override
    {
        if (eng::Scene* scene = object().scene()) {
            scene->ambient = m_OldAmbient;
            scene->shadow = m_OldShadow;
        }
        SwitchOthers(true);
    }
    void SwitchOthers(bool on) const
    {
        for (const eng::Handle<eng::MainLight>& light : m_OtherLights)
            if (light)
                light->setEnabled(on);
    }
};

} // namespace Corvane
