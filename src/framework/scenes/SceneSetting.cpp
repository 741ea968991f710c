#include "framework/scenes/SceneSetting.h"

#include "engine/objects/Scene.h"

namespace Corvane {

void SceneSetting::SetPerformanceDetails(PerformanceDetails details) const
{
    eng::Scene& scene = eng::Scenes::current().active();
    for (const PerformanceDetailsSetup& setup : DetailsSetup) {
        if (setup.Details != details)
            continue;
        scene.ambient = setup.AmbientLight;
        scene.shadow = setup.ShadowsColor;
    }
}

} // namespace Corvane
